import { CommonMethods } from '@/core/common'
import { clsConstants as c } from '@/core/constants'
import type { clsScripDetail } from '@/core/records'
import { Widget } from '@/core/screen'
import { settings } from '@/core/settings'
import { nonTransactionService } from '@/services'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type { CompanyDirector } from '@/services/records'
import { clsContractInfo, clsSecurityInfo } from '@/services/scrips/information'
import { companyPathOf } from '../company'
import { hidesCompany, isSecurity } from '../screen/tabs'
import type { Labelled } from '../shared/labelled'
import { partsOf, Section } from '../shared/section'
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

/** What is known of the instrument and of the company behind it. */
export class CompanyTab extends Widget<{ scrip: clsScripDetail; shown: boolean }> {
  readonly isSecurityInfo = isSecurity(this.props.scrip)
  readonly securityInfo = new clsSecurityInfo()
  readonly contractInfo = new clsContractInfo()
  /** "No", or "Yes(4)" with the grade. */
  GSMGrade = ''
  /** The director in the sheet; stays there while the sheet slides out. */
  BoardDirectorDetails?: CompanyDirector
  showManagementPopup = false
  viewExpand = false
  contactInfoInner: ContactBlock = 'RegisterAddress'
  /** "" for what has no company behind it. */
  readonly company = companyPathOf(this.props.scrip) ?? ''
  /** The two lower levels of the broker's corporate data have no histories. */
  readonly showsHistory = ![0, 1].includes(settings.corporateDataMode) && !hidesCompany(this.props.scrip)

  readonly details = new Section(() => this.displayDetails())
  readonly history = new Section(() => this.getComapnyHistory())
  readonly board = new Section(() => this.getBoardofDirectors())
  readonly listing = new Section(() => this.getCompanyListingInfo())
  readonly background = new Section(() => this.getCompanyBackground())

  onCreate() {
    this.observe(
      () => this.props.shown,
      (shown) => shown && this.load(),
    )
    return this.props.shown && this.load()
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
    const { data: companyInfoExpand = '' } = this.history.value
    return this.viewExpand ? companyInfoExpand : companyInfoExpand.slice(0, collapsedLength)
  }
  get listingRows(): Labelled[] {
    const { companyListingData: listing, companyExchangeData } = this.listing.value.data ?? {}
    return [
      ['NSE Symbol', listing?.symbol ?? ''],
      ['BSE Symbol', listing?.sc_code ?? ''],
      ['BSE Group', listing?.sc_group ?? ''],
      ['ISIN', listing?.isin ?? ''],
      ['Listed On', companyExchangeData ?? ''],
      ['Sector', listing?.sect_name ?? ''],
    ]
  }
  /** The server knows no telephone of the registered office. */
  get contactRows(): Labelled[] {
    const { data: one } = this.background.value
    if (!one) return []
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
  private load() {
    void this.details.load()
    // Without a reply there is no grade to show.
    if (!this.GSMGrade) this.getGSMGradeCategory().catch(() => {})
    if (!this.company) return
    if (this.showsHistory) void this.history.load()
    void this.board.load()
    void this.listing.load()
    void this.background.load()
  }

  private async displayDetails() {
    const { scrip } = this.props
    const { securityInfo, contractInfo } = this
    if (this.isSecurityInfo)
      await securityInfo.displayDetails(scrip.scripDet.MapMktSegId, scrip.scripDet.token)
    else await contractInfo.displayDetails(scrip)
    const { isDataFetch, hasFailed } = this.isSecurityInfo ? securityInfo : contractInfo
    if (hasFailed) throw new Error('The details did not come')
    return isDataFetch || undefined
  }

  private async getComapnyHistory() {
    return rowsOf(await CDSServicesProvider.getComapnyHistory(this.company))[0]?.memo.trim() || undefined
  }

  private async getBoardofDirectors() {
    const BoardDirector = rowsOf(await CDSServicesProvider.getBoardofDirectors(this.company))
    return BoardDirector.length ? BoardDirector : undefined
  }

  private async getCompanyBackground() {
    return rowsOf(await CDSServicesProvider.getCompanyBackground(this.company))[0]
  }

  private async getCompanyListingInfo() {
    const [info, companyExchangeData] = await partsOf([
      CDSServicesProvider.getCompanyListingInfo(this.company).then(
        ({ ResponseObject: { resultset } }) => resultset,
      ),
      this.getCompanyExchange(),
    ])
    const companyListingData = info?.ListingInformationlist2.ListingInformation2
    const companyPartOfIndices = info?.ListingInformationlist.ListingInformation ?? []
    const isKnown = companyExchangeData || Object.values(companyListingData ?? {}).some(Boolean)
    return isKnown ? { companyListingData, companyPartOfIndices, companyExchangeData } : undefined
  }

  private async getCompanyExchange() {
    const rows = rowsOf(await CDSServicesProvider.getCompanyExchange(this.company))
    return (
      rows
        .map(({ Sector_Names }) => Sector_Names)
        .filter(Boolean)
        .join(',') || undefined
    )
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
