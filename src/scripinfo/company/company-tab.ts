import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { nonTransactionService } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type { CompanyBackground, CompanyDirector, CompanyListing } from '@/services/records'
import { clsContractInfo, clsSecurityInfo } from '@/services/scrips/information'
import { companyPathOf } from '../company'
import { hidesCompany, isSecurity } from '../screen/tabs'
import type { Labelled } from '../shared/labelled'
import { contractRows, securityRows } from './instrument-details'

export const contactBlocks = [
  { value: 'RegisterAddress', text: 'Registered office' },
  { value: 'HOAddress', text: 'Head office' },
  { value: 'RegistrarAdd', text: 'Registrar' },
] as const
type ContactBlock = (typeof contactBlocks)[number]['value']

const collapsedLength = 120
/** The grade with which each exchange says that a share is not under surveillance. */
const noGrade = new Map<number, number>([
  [c.C_V_NSE_CASH, 0],
  [c.C_V_BSE_CASH, 100],
])

/** The server writes "-" for a missing part. */
const addressOf = (...parts: string[]) => parts.filter((part) => part.trim() && part !== '-').join(', ')

/** What is known of the instrument and of the company behind it. What can't be loaded is left out. */
export class CompanyTab extends Widget<{ scrip: clsScripDetail; shown: boolean }> {
  readonly isSecurityInfo = isSecurity(this.props.scrip)
  readonly securityInfo = new clsSecurityInfo()
  readonly contractInfo = new clsContractInfo()
  /** "No", or "Yes(4)" with the grade. */
  GSMGrade = ''
  BoardDirector: readonly CompanyDirector[] = []
  /** The director in the sheet; stays there while the sheet slides out. */
  BoardDirectorDetails?: CompanyDirector
  showManagementPopup = false
  companyInfoExpand = ''
  viewExpand = false
  contactInfoInner: ContactBlock = 'RegisterAddress'
  companyListingData?: CompanyListing['ListingInformationlist2']['ListingInformation2']
  companyPartOfIndices: readonly { groupname: string }[] = []
  companyExchangeData = ''
  isLoading = false
  private isLoaded = false
  private background?: CompanyBackground
  private readonly company = companyPathOf(this.props.scrip)
  /** The two lower levels of the broker's corporate data have no histories. */
  readonly showsHistory = ![0, 1].includes(settings.corporateDataMode) && !hidesCompany(this.props.scrip)

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.load(),
    )
    return this.props.shown && this.load()
  }

  get hasDetails() {
    return (this.isSecurityInfo ? this.securityInfo : this.contractInfo).isDataFetch
  }
  get instrumentRows(): Labelled[] {
    const { securityInfo, contractInfo } = this
    if (this.isSecurityInfo) {
      return [
        ['Instrument', securityInfo.Instrument],
        ['ISIN', securityInfo.ISIN],
      ]
    }
    const settlement: Labelled[] = contractInfo.showSettlementType
      ? [['Settlement Type', contractInfo.SettlementType]]
      : []
    return [['Instrument', contractInfo.Instrument], ...settlement]
  }
  get detailRows() {
    return this.isSecurityInfo
      ? securityRows(this.securityInfo, this.GSMGrade)
      : contractRows(this.contractInfo)
  }
  get companyInfo() {
    return this.viewExpand ? this.companyInfoExpand : this.companyInfoExpand.slice(0, collapsedLength)
  }
  get listingRows(): Labelled[] {
    const { companyListingData: listing } = this
    return [
      ['NSE Symbol', listing?.symbol ?? ''],
      ['BSE Symbol', listing?.sc_code ?? ''],
      ['BSE Group', listing?.sc_group ?? ''],
      ['ISIN', listing?.isin ?? ''],
      ['Listed On', this.companyExchangeData],
      ['Sector', listing?.sect_name ?? ''],
    ]
  }
  /** From then on, the parts about the company say so when there is nothing in them. */
  get isCompanyLoaded() {
    return Boolean(this.company) && this.isLoaded
  }
  get hasListing() {
    return Boolean(this.companyListingData ?? this.companyExchangeData)
  }

  /** The server knows no telephone of the registered office. Undefined until the company is known. */
  get contactRows(): Labelled[] | undefined {
    const { background: one } = this
    if (!one) return undefined
    const blocks: Record<ContactBlock, Labelled[]> = {
      RegisterAddress: [['', addressOf(one.Reg_address_l, one.Reg_address_2, one.Reg_City, one.Reg_Pin)]],
      HOAddress: [
        ['', addressOf(one.HO_address_1, one.HO_address_2, one.HO_address_3, one.HO_city, one.HO_pin)],
        ['Tel', one.HO_tell],
        ['Fax', one.HO_Fax],
        ['Email', one.HO_Email],
        ['Website', one.HO_Website],
      ],
      RegistrarAdd: [
        ['Name', one.RegistrarName],
        [
          '',
          addressOf(
            one.Registr_address_1,
            one.Registr_address_2,
            one.Registr_address_3,
            one.Registr_address_4,
          ),
        ],
        ['Tel', one.Registr_tell],
        ['Fax', one.Registr_Fax],
        ['Email', one.Registr_Email],
        ['Website', one.Registr_WebSite],
        ['Auditor', one.Auditor],
      ],
    }
    return blocks[this.contactInfoInner]
  }

  showDetailsData() {
    this.viewExpand = !this.viewExpand
  }

  openManagementdetails(director?: CompanyDirector) {
    this.showManagementPopup = Boolean(director)
    if (director) this.BoardDirectorDetails = director
  }

  /** Loads what an earlier visit has not brought. */
  private async load() {
    if (this.isLoading) return
    this.isLoading = true
    await Promise.allSettled([
      this.hasDetails || this.displayDetails(),
      this.GSMGrade || this.getGSMGradeCategory(),
      ...(this.company ? this.companyLoads(this.company) : []),
    ])
    this.isLoading = false
    this.isLoaded = true
  }

  private companyLoads(company: string) {
    if (this.companyExchangeData) return []
    const { getBoardofDirectors, getCompanyBackground, getComapnyHistory } = CDSServicesProvider
    const { getCompanyListingInfo, getCompanyExchange } = CDSServicesProvider
    return [
      getBoardofDirectors(company).then((reply) => (this.BoardDirector = rowsOf(reply))),
      getCompanyBackground(company).then((reply) => ([this.background] = rowsOf(reply))),
      this.showsHistory &&
        getComapnyHistory(company).then(
          (reply) => (this.companyInfoExpand = rowsOf(reply)[0]?.memo.trim() ?? ''),
        ),
      getCompanyListingInfo(company).then(({ ResponseObject: { resultset } }) => {
        const listing = resultset.ListingInformationlist2.ListingInformation2
        if (Object.values(listing).some(Boolean)) this.companyListingData = listing
        this.companyPartOfIndices = resultset.ListingInformationlist.ListingInformation
      }),
      getCompanyExchange(company).then((reply) => {
        const names = rowsOf(reply).map(({ Sector_Names }) => Sector_Names)
        this.companyExchangeData = names.filter(Boolean).join(',')
      }),
    ]
  }

  private displayDetails() {
    const { scrip } = this.props
    if (!this.isSecurityInfo) return this.contractInfo.displayDetails(scrip)
    return this.securityInfo.displayDetails(scrip.scripDet.MapMktSegId, scrip.scripDet.token)
  }

  private async getGSMGradeCategory() {
    const { MktSegId, MapMktSegId, token } = this.props.scrip.scripDet
    if (!noGrade.has(MktSegId)) return
    const { status, result } = await nonTransactionService.getGSMGradeCategory(MapMktSegId, token)
    const rate = result?.[0]?.[0]?.nIssueRate
    if (!status || rate == null) return
    const grade = Number(rate)
    if (grade === noGrade.get(MktSegId)) this.GSMGrade = 'No'
    else this.GSMGrade = [0, 99].includes(grade) ? 'Yes' : `Yes(${grade})`
  }

  getFormattedPrice(amount: string) {
    return Number(amount) ? CommonMethods.getNumberWithCurrencyFormat(amount) : '-'
  }
}
