export type Sector =
  | 'AUTO'
  | 'BANK'
  | 'CAPITAL GOODS'
  | 'CEMENT'
  | 'CHEMICALS'
  | 'CONSUMER'
  | 'ENERGY'
  | 'FINANCE'
  | 'FMCG'
  | 'HEALTHCARE'
  | 'IT'
  | 'MEDIA'
  | 'METAL'
  | 'PHARMA'
  | 'POWER'
  | 'REALTY'
  | 'SERVICES'
  | 'TELECOM'

export interface Company {
  symbol: string
  name: string
  sector: Sector
  /** The price in rupees around which the practice market begins. */
  price: number
  /** Shares per futures contract; 0 when there are no derivatives on it. */
  lot: number
  /** Free-float weight in the leading indices, in per cent; 0 for the rest. */
  weight: number
}

// symbol | name | price | lot | weight. The first 50 with a weight make up the leading NSE index, the first 30 the BSE's.
const listed: Record<Sector, string> = {
  ENERGY: `
RELIANCE|Reliance Industries|2788.10|250|9.8
ONGC|Oil & Natural Gas Corporation|237.40|1925|1.0
BPCL|Bharat Petroleum Corporation|459.30|1800|0.6
COALINDIA|Coal India|387.20|2100|0.9
IOC|Indian Oil Corporation|138.65|4875|0
HINDPETRO|Hindustan Petroleum Corporation|427.55|2700|0
GAIL|GAIL (India)|164.80|4575|0
PETRONET|Petronet LNG|246.15|3000|0
IGL|Indraprastha Gas|425.90|1375|0
MGL|Mahanagar Gas|1236.40|800|0
GUJGASLTD|Gujarat Gas|498.75|1250|0
OIL|Oil India|402.35|0|0
ATGL|Adani Total Gas|1014.60|0|0
CASTROLIND|Castrol India|193.25|0|0`,
  BANK: `
HDFCBANK|HDFC Bank|1673.35|550|11.5
ICICIBANK|ICICI Bank|1011.05|700|7.9
KOTAKBANK|Kotak Mahindra Bank|1806.20|400|2.9
AXISBANK|Axis Bank|1117.45|625|3.2
SBIN|State Bank of India|631.80|1500|2.7
INDUSINDBK|IndusInd Bank|1543.60|500|1.0
BANKBARODA|Bank of Baroda|232.75|2925|0
PNB|Punjab National Bank|101.35|8000|0
CANBK|Canara Bank|478.20|1350|0
FEDERALBNK|The Federal Bank|146.10|5000|0
IDFCFIRSTB|IDFC First Bank|86.55|7500|0
BANDHANBNK|Bandhan Bank|228.90|2500|0
AUBANK|AU Small Finance Bank|712.35|1000|0
RBLBANK|RBL Bank|264.15|2500|0
CUB|City Union Bank|146.85|5000|0
UNIONBANK|Union Bank of India|138.20|0|0
INDIANB|Indian Bank|452.75|0|0
YESBANK|Yes Bank|24.60|0|0
KARURVYSYA|Karur Vysya Bank|182.90|0|0
J&KBANK|The Jammu & Kashmir Bank|134.55|0|0`,
  IT: `
INFY|Infosys|1652.05|400|5.9
TCS|Tata Consultancy Services|3857.60|175|4.1
HCLTECH|HCL Technologies|1553.90|700|1.8
TECHM|Tech Mahindra|1332.45|600|0.9
WIPRO|Wipro|480.65|1500|0.7
LTIM|LTIMindtree|5612.30|150|0.8
MPHASIS|Mphasis|2583.75|275|0
PERSISTENT|Persistent Systems|8124.90|200|0
COFORGE|Coforge|6217.15|150|0
LTTS|L&T Technology Services|5498.20|200|0
OFSS|Oracle Financial Services Software|6402.85|200|0
TATAELXSI|Tata Elxsi|8011.40|0|0
KPITTECH|KPIT Technologies|1512.60|0|0
CYIENT|Cyient|2104.35|0|0
ZENSARTECH|Zensar Technologies|572.90|0|0
SONATSOFTW|Sonata Software|762.15|0|0
BSOFT|Birlasoft|801.55|1000|0`,
  FMCG: `
ITC|ITC|465.70|1600|4.2
HINDUNILVR|Hindustan Unilever|2512.35|300|2.3
NESTLEIND|Nestle India|2538.90|400|0.9
TATACONSUM|Tata Consumer Products|1147.25|900|0.7
BRITANNIA|Britannia Industries|5102.65|200|0.7
DABUR|Dabur India|546.20|1250|0
MARICO|Marico|528.85|1200|0
GODREJCP|Godrej Consumer Products|1162.40|1000|0
COLPAL|Colgate-Palmolive (India)|2498.15|350|0
UBL|United Breweries|1748.30|400|0
MCDOWELL-N|United Spirits|1096.75|700|0
BALRAMCHIN|Balrampur Chini Mills|391.60|1600|0
VBL|Varun Beverages|1251.90|0|0
EMAMILTD|Emami|498.45|0|0
RADICO|Radico Khaitan|1633.20|0|0
PGHH|Procter & Gamble Hygiene & Health Care|17012.50|0|0`,
  AUTO: `
M&M|Mahindra & Mahindra|1645.65|350|1.6
TATAMOTORS|Tata Motors|814.45|1425|1.6
MARUTI|Maruti Suzuki India|10021.30|100|1.4
BAJAJ-AUTO|Bajaj Auto|7198.55|125|1.0
EICHERMOT|Eicher Motors|3824.10|175|0.6
HEROMOTOCO|Hero MotoCorp|4471.25|300|0.6
TVSMOTOR|TVS Motor Company|1998.70|350|0
ASHOKLEY|Ashok Leyland|171.85|5000|0
BALKRISIND|Balkrishna Industries|2603.40|300|0
BHARATFORG|Bharat Forge|1244.15|1000|0
BOSCHLTD|Bosch|23418.60|50|0
MRF|MRF|134286.25|5|0
APOLLOTYRE|Apollo Tyres|466.30|1700|0
ESCORTS|Escorts Kubota|2903.85|275|0
EXIDEIND|Exide Industries|326.95|3600|0
MOTHERSON|Samvardhana Motherson International|112.40|7100|0
CEATLTD|CEAT|2557.20|0|0
SONACOMS|Sona BLW Precision Forgings|612.75|0|0
TIINDIA|Tube Investments of India|3702.45|0|0`,
  FINANCE: `
BAJFINANCE|Bajaj Finance|7089.40|125|2.0
BAJAJFINSV|Bajaj Finserv|1618.25|500|0.9
HDFCLIFE|HDFC Life Insurance Company|602.80|1100|0.7
SBILIFE|SBI Life Insurance Company|1407.95|750|0.7
SHRIRAMFIN|Shriram Finance|2301.15|300|0.7
CHOLAFIN|Cholamandalam Investment and Finance|1212.35|625|0
MUTHOOTFIN|Muthoot Finance|1396.70|550|0
MANAPPURAM|Manappuram Finance|177.25|6000|0
LICHSGFIN|LIC Housing Finance|598.60|2000|0
PFC|Power Finance Corporation|416.85|3875|0
RECLTD|REC|463.20|2000|0
SBICARD|SBI Cards and Payment Services|748.15|800|0
ICICIGI|ICICI Lombard General Insurance|1433.70|500|0
ICICIPRULI|ICICI Prudential Life Insurance|503.45|1500|0
HDFCAMC|HDFC Asset Management Company|3598.20|300|0
MFSL|Max Financial Services|931.55|800|0
L&TFH|L&T Finance Holdings|168.30|4462|0
M&MFIN|Mahindra & Mahindra Financial Services|279.85|2000|0
IEX|Indian Energy Exchange|142.95|3750|0
MCX|Multi Commodity Exchange of India|3286.10|400|0
ABCAPITAL|Aditya Birla Capital|176.45|5400|0
LICI|Life Insurance Corporation of India|921.90|0|0
BSE|BSE|2312.75|0|0
CDSL|Central Depository Services (India)|1874.60|0|0
ANGELONE|Angel One|3301.45|0|0
IRFC|Indian Railway Finance Corporation|142.60|0|0
POONAWALLA|Poonawalla Fincorp|476.35|0|0`,
  'CAPITAL GOODS': `
LT|Larsen & Toubro|3621.85|300|4.3
SIEMENS|Siemens|4096.30|275|0
ABB|ABB India|4712.45|250|0
HAL|Hindustan Aeronautics|2987.60|300|0
BEL|Bharat Electronics|186.25|5700|0
BHEL|Bharat Heavy Electricals|222.95|5250|0
CUMMINSIND|Cummins India|2211.40|300|0
POLYCAB|Polycab India|4398.75|100|0
ASTRAL|Astral|1853.20|367|0
HAVELLS|Havells India|1322.65|500|0
VOLTAS|Voltas|1041.90|600|0
CROMPTON|Crompton Greaves Consumer Electricals|298.15|1800|0
DIXON|Dixon Technologies (India)|6098.85|100|0
THERMAX|Thermax|3122.50|0|0
KEI|KEI Industries|3188.15|0|0
AIAENG|AIA Engineering|4176.80|0|0
GRINDWELL|Grindwell Norton|2274.35|0|0
SUZLON|Suzlon Energy|45.15|0|0
MAZDOCK|Mazagon Dock Shipbuilders|2247.90|0|0
COCHINSHIP|Cochin Shipyard|862.35|0|0`,
  TELECOM: `
BHARTIARTL|Bharti Airtel|1142.30|950|2.9
IDEA|Vodafone Idea|14.85|80000|0
INDUSTOWER|Indus Towers|219.60|3400|0
TATACOMM|Tata Communications|1738.25|500|0
TEJASNET|Tejas Networks|812.40|0|0
HFCL|HFCL|96.55|0|0`,
  METAL: `
TATASTEEL|Tata Steel|133.55|5500|1.1
JSWSTEEL|JSW Steel|811.70|675|0.9
HINDALCO|Hindalco Industries|571.25|1400|0.9
ADANIENT|Adani Enterprises|2987.45|300|0.9
VEDL|Vedanta|268.30|2300|0
NMDC|NMDC|211.85|4500|0
SAIL|Steel Authority of India|117.25|8000|0
JINDALSTEL|Jindal Steel & Power|727.60|1250|0
NATIONALUM|National Aluminium Company|133.95|7500|0
HINDCOPPER|Hindustan Copper|261.40|5300|0
APLAPOLLO|APL Apollo Tubes|1536.75|0|0
RATNAMANI|Ratnamani Metals & Tubes|3358.20|0|0`,
  PHARMA: `
SUNPHARMA|Sun Pharmaceutical Industries|1338.15|700|1.6
DRREDDY|Dr. Reddy's Laboratories|5698.40|125|0.8
CIPLA|Cipla|1316.95|650|0.8
DIVISLAB|Divi's Laboratories|3742.60|200|0.6
LUPIN|Lupin|1402.75|850|0
AUROPHARMA|Aurobindo Pharma|1108.30|1100|0
TORNTPHARM|Torrent Pharmaceuticals|2467.85|500|0
ALKEM|Alkem Laboratories|5043.20|200|0
BIOCON|Biocon|273.45|2500|0
GLENMARK|Glenmark Pharmaceuticals|871.60|725|0
GRANULES|Granules India|411.95|2000|0
IPCALAB|IPCA Laboratories|1118.75|650|0
LAURUSLABS|Laurus Labs|398.10|1700|0
ZYDUSLIFE|Zydus Lifesciences|714.25|900|0
ABBOTINDIA|Abbott India|25914.35|40|0
NATCOPHARM|Natco Pharma|842.70|0|0
AJANTPHARM|Ajanta Pharma|2134.55|0|0`,
  POWER: `
NTPC|NTPC|309.65|3000|1.5
POWERGRID|Power Grid Corporation of India|238.75|3600|1.2
TATAPOWER|Tata Power Company|349.20|3375|0
ADANIGREEN|Adani Green Energy|1652.85|0|0
ADANIPOWER|Adani Power|548.30|0|0
NHPC|NHPC|73.45|0|0
SJVN|SJVN|101.85|0|0
TORNTPOWER|Torrent Power|978.60|0|0
JSWENERGY|JSW Energy|486.95|0|0`,
  CONSUMER: `
TITAN|Titan Company|3784.75|175|1.6
ASIANPAINT|Asian Paints|3196.20|200|1.4
BERGEPAINT|Berger Paints India|571.45|1320|0
PIDILITIND|Pidilite Industries|2698.30|250|0
TRENT|Trent|3112.85|400|0
PAGEIND|Page Industries|37614.20|15|0
BATAINDIA|Bata India|1463.55|375|0
ABFRL|Aditya Birla Fashion and Retail|241.70|2600|0
JUBLFOOD|Jubilant FoodWorks|516.90|1250|0
DMART|Avenue Supermarts|3812.40|0|0
KALYANKJIL|Kalyan Jewellers India|359.85|0|0
WHIRLPOOL|Whirlpool of India|1338.60|0|0
RELAXO|Relaxo Footwears|852.15|0|0
DEVYANI|Devyani International|181.30|0|0`,
  CEMENT: `
ULTRACEMCO|UltraTech Cement|9934.65|100|1.2
GRASIM|Grasim Industries|2086.30|475|0.9
SHREECEM|Shree Cement|27302.40|25|0
AMBUJACEM|Ambuja Cements|528.75|1800|0
ACC|ACC|2274.90|300|0
DALBHARAT|Dalmia Bharat|2241.15|250|0
RAMCOCEM|The Ramco Cements|982.60|850|0
JKCEMENT|JK Cement|3968.35|250|0
INDIACEM|The India Cements|258.20|2900|0`,
  HEALTHCARE: `
APOLLOHOSP|Apollo Hospitals Enterprise|6024.15|125|0.7
MAXHEALTH|Max Healthcare Institute|752.90|0|0
FORTIS|Fortis Healthcare|421.35|0|0
LALPATHLAB|Dr. Lal PathLabs|2532.75|300|0
METROPOLIS|Metropolis Healthcare|1618.40|400|0
SYNGENE|Syngene International|741.20|1000|0
NH|Narayana Hrudayalaya|1262.85|0|0`,
  SERVICES: `
ADANIPORTS|Adani Ports and Special Economic Zone|1187.35|800|0.8
INDIGO|InterGlobe Aviation|2987.10|300|0
CONCOR|Container Corporation of India|861.45|1000|0
GMRINFRA|GMR Airports Infrastructure|83.70|11250|0
IRCTC|Indian Railway Catering and Tourism Corporation|912.60|875|0
NAUKRI|Info Edge (India)|5112.85|150|0
INDHOTEL|The Indian Hotels Company|462.30|2000|0
ZOMATO|Zomato|134.25|0|0
PAYTM|One 97 Communications|748.90|0|0
NYKAA|FSN E-Commerce Ventures|178.45|0|0
DELHIVERY|Delhivery|392.15|0|0
RVNL|Rail Vikas Nigam|216.85|0|0
EASEMYTRIP|Easy Trip Planners|43.60|0|0
IRCON|Ircon International|212.40|0|0`,
  CHEMICALS: `
UPL|UPL|559.40|1300|0
SRF|SRF|2348.75|375|0
PIIND|PI Industries|3362.90|250|0
AARTIIND|Aarti Industries|647.15|1000|0
DEEPAKNTR|Deepak Nitrite|2319.60|300|0
NAVINFLUOR|Navin Fluorine International|3384.25|150|0
TATACHEM|Tata Chemicals|1032.80|550|0
COROMANDEL|Coromandel International|1158.35|700|0
CHAMBLFERT|Chambal Fertilisers & Chemicals|371.60|1900|0
GNFC|Gujarat Narmada Valley Fertilizers|728.95|1300|0
ATUL|Atul|6598.10|75|0
FACT|Fertilisers and Chemicals Travancore|812.55|0|0
FLUOROCHEM|Gujarat Fluorochemicals|3614.70|0|0`,
  REALTY: `
DLF|DLF|757.30|825|0
GODREJPROP|Godrej Properties|2267.45|475|0
OBEROIRLTY|Oberoi Realty|1389.60|700|0
LODHA|Macrotech Developers|1072.25|0|0
PRESTIGE|Prestige Estates Projects|1263.80|0|0
PHOENIXLTD|The Phoenix Mills|2386.15|0|0
BRIGADE|Brigade Enterprises|962.70|0|0
SOBHA|Sobha|1274.35|0|0`,
  MEDIA: `
ZEEL|Zee Entertainment Enterprises|248.75|3000|0
SUNTV|Sun TV Network|687.30|1500|0
PVRINOX|PVR INOX|1462.85|407|0
NETWORK18|Network18 Media & Investments|112.60|0|0
SAREGAMA|Saregama India|386.25|0|0
TIPSINDLTD|Tips Industries|431.90|0|0`,
}

/** The companies that everybody knows, with their prices of a day in January. */
export const companies: readonly Company[] = Object.entries(listed).flatMap(([sector, rows]) =>
  rows
    .trim()
    .split('\n')
    .map((row) => {
      const [symbol = '', name = '', price, lot, weight] = row.split('|')
      return {
        symbol,
        name,
        sector: sector as Sector,
        price: Number(price),
        lot: Number(lot),
        weight: Number(weight),
      }
    }),
)

const fund = (symbol: string, name: string, price: number): Company => ({
  symbol,
  name,
  sector: 'FINANCE',
  price,
  lot: 0,
  weight: 0,
})

/** Funds that are traded like shares; no index counts them. */
export const tradedFunds: readonly Company[] = [
  fund('GOLDBEES', 'Gold Exchange Traded Scheme', 53.02),
  fund('SILVERBEES', 'Silver Exchange Traded Scheme', 71.34),
  fund('NIFTYBEES', 'Nifty 50 Exchange Traded Scheme', 242.65),
  fund('BANKBEES', 'Bank Nifty Exchange Traded Scheme', 489.2),
  fund('JUNIORBEES', 'Nifty Next 50 Exchange Traded Scheme', 585.9),
  fund('LIQUIDBEES', 'Liquid Exchange Traded Scheme', 1000),
]
