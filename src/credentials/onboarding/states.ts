/** The states and union territories of India, with their main cities. */
export const states: readonly { name: string; cities: readonly string[] }[] = Object.entries({
  'Andaman and Nicobar Islands': 'Port Blair',
  'Andhra Pradesh':
    'Amaravati, Anantapur, Chittoor, Eluru, Guntur, Kadapa, Kakinada, Kurnool, Nellore, Ongole, Rajahmundry, Srikakulam, Tirupati, Vijayawada, Visakhapatnam, Vizianagaram',
  'Arunachal Pradesh': 'Itanagar, Naharlagun, Pasighat, Tawang, Ziro',
  Assam: 'Barpeta, Bongaigaon, Dhubri, Dibrugarh, Guwahati, Jorhat, Nagaon, Silchar, Tezpur, Tinsukia',
  Bihar:
    'Arrah, Begusarai, Bhagalpur, Bihar Sharif, Chhapra, Darbhanga, Gaya, Hajipur, Katihar, Motihari, Munger, Muzaffarpur, Patna, Purnia, Saharsa, Samastipur, Sasaram, Siwan',
  Chandigarh: 'Chandigarh',
  Chhattisgarh: 'Bhilai, Bilaspur, Durg, Jagdalpur, Korba, Raigarh, Raipur, Rajnandgaon',
  'Dadra and Nagar Haveli and Daman and Diu': 'Daman, Diu, Silvassa',
  Delhi: 'Delhi, New Delhi',
  Goa: 'Mapusa, Margao, Panaji, Ponda, Vasco da Gama',
  Gujarat:
    'Ahmedabad, Anand, Bharuch, Bhavnagar, Bhuj, Gandhidham, Gandhinagar, Jamnagar, Junagadh, Mehsana, Morbi, Nadiad, Navsari, Porbandar, Rajkot, Surat, Surendranagar, Vadodara, Valsad, Vapi',
  Haryana:
    'Ambala, Bhiwani, Faridabad, Gurugram, Hisar, Karnal, Kurukshetra, Panchkula, Panipat, Rewari, Rohtak, Sirsa, Sonipat, Yamunanagar',
  'Himachal Pradesh': 'Dharamshala, Hamirpur, Kullu, Manali, Mandi, Shimla, Solan, Una',
  'Jammu and Kashmir': 'Anantnag, Baramulla, Jammu, Kathua, Sopore, Srinagar, Udhampur',
  Jharkhand: 'Bokaro, Deoghar, Dhanbad, Dumka, Giridih, Hazaribagh, Jamshedpur, Ramgarh, Ranchi',
  Karnataka:
    'Ballari, Belagavi, Bengaluru, Bidar, Davanagere, Dharwad, Hassan, Hubballi, Kalaburagi, Kolar, Mandya, Mangaluru, Mysuru, Raichur, Shivamogga, Tumakuru, Udupi, Vijayapura',
  Kerala:
    'Alappuzha, Kannur, Kasaragod, Kochi, Kollam, Kottayam, Kozhikode, Malappuram, Palakkad, Pathanamthitta, Thiruvananthapuram, Thrissur',
  Ladakh: 'Kargil, Leh',
  Lakshadweep: 'Kavaratti',
  'Madhya Pradesh':
    'Bhopal, Burhanpur, Chhindwara, Dewas, Guna, Gwalior, Indore, Jabalpur, Katni, Khandwa, Morena, Ratlam, Rewa, Sagar, Satna, Shivpuri, Singrauli, Ujjain, Vidisha',
  Maharashtra:
    'Ahmednagar, Akola, Amravati, Aurangabad, Chandrapur, Dhule, Jalgaon, Jalna, Kalyan, Kolhapur, Latur, Mumbai, Nagpur, Nanded, Nashik, Navi Mumbai, Parbhani, Pune, Ratnagiri, Sangli, Satara, Solapur, Thane, Vasai, Wardha, Yavatmal',
  Manipur: 'Churachandpur, Imphal, Thoubal',
  Meghalaya: 'Jowai, Shillong, Tura',
  Mizoram: 'Aizawl, Champhai, Lunglei',
  Nagaland: 'Dimapur, Kohima, Mokokchung, Tuensang',
  Odisha:
    'Angul, Balasore, Baripada, Berhampur, Bhadrak, Bhubaneswar, Cuttack, Jharsuguda, Puri, Rourkela, Sambalpur',
  Puducherry: 'Karaikal, Mahe, Puducherry, Yanam',
  Punjab:
    'Amritsar, Bathinda, Firozpur, Hoshiarpur, Jalandhar, Ludhiana, Moga, Mohali, Pathankot, Patiala, Phagwara, Sangrur',
  Rajasthan:
    'Ajmer, Alwar, Banswara, Barmer, Bharatpur, Bhilwara, Bikaner, Chittorgarh, Churu, Jaipur, Jaisalmer, Jodhpur, Kota, Nagaur, Pali, Sikar, Sri Ganganagar, Tonk, Udaipur',
  Sikkim: 'Gangtok, Gyalshing, Namchi',
  'Tamil Nadu':
    'Chennai, Coimbatore, Cuddalore, Dindigul, Erode, Hosur, Kanchipuram, Karur, Madurai, Nagercoil, Salem, Thanjavur, Thoothukudi, Tiruchirappalli, Tirunelveli, Tiruppur, Tiruvannamalai, Vellore',
  Telangana:
    'Adilabad, Hyderabad, Karimnagar, Khammam, Mahbubnagar, Nalgonda, Nizamabad, Ramagundam, Secunderabad, Siddipet, Suryapet, Warangal',
  Tripura: 'Agartala, Dharmanagar, Udaipur',
  'Uttar Pradesh':
    'Agra, Aligarh, Ayodhya, Azamgarh, Bareilly, Budaun, Bulandshahr, Etawah, Firozabad, Ghaziabad, Gorakhpur, Greater Noida, Hapur, Jhansi, Kanpur, Lucknow, Mathura, Meerut, Mirzapur, Moradabad, Muzaffarnagar, Noida, Prayagraj, Rampur, Saharanpur, Shahjahanpur, Varanasi',
  Uttarakhand: 'Dehradun, Haldwani, Haridwar, Kashipur, Mussoorie, Nainital, Rishikesh, Roorkee, Rudrapur',
  'West Bengal':
    'Asansol, Baharampur, Bardhaman, Cooch Behar, Darjeeling, Durgapur, Haldia, Howrah, Jalpaiguri, Kharagpur, Kolkata, Krishnanagar, Malda, Medinipur, Siliguri',
}).map(([name, cities]) => ({ name, cities: cities.split(', ') }))
