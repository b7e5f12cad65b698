import { CommonMethods } from '@/core/common'
import { toastservice } from '@/core/dialogs'
import { Model } from '@/core/screen'
import { download } from '@/platform/files/download'
import { CDSServicesProvider, rowsOf } from '@/services/corporate-data'
import type { CDSResponse } from '@/services/records'
import { Section } from '../../shared/section'
import { periodText } from './quarterly-trend'
import { ConvertToCSV, type ReportRow } from './report-csv'

const { getCompanyBalanceSheet, getCompanyProfitLoss, getCompanyResult } = CDSServicesProvider

const years = ['CurrentYear', 'Year1', 'Year2'] as const
type Row = Record<string, string>

/** The reports, with what follows "/S" or "/C" in the address and the fields that hold the periods. */
const reports = {
  'Profit & Loss': {
    read: getCompanyProfitLoss,
    tail: '',
    fields: ['CurrentFinYr', 'YOY_1', 'YOY_2'],
  },
  'Balance Sheet': { read: getCompanyBalanceSheet, tail: '', fields: years },
  Results: { read: getCompanyResult, tail: '/Quarterly', fields: years },
} as const

export type ReportName = keyof typeof reports
export const reportTabs = (Object.keys(reports) as ReportName[]).map((value) => ({ value, text: value }))

export type ReportType = 'STANDALONE' | 'CONSOLIDATED'
export const reportTypes = [
  { value: 'STANDALONE', text: 'Standalone' },
  { value: 'CONSOLIDATED', text: 'Consolidated' },
] as const

export interface Report {
  /** "Mar 2024" */
  periods: string[]
  rows: ReportRow[]
}

const collapsedRows = 4

/** A company's published accounts. Each is loaded when it is first looked at, for the company alone or its group. */
export class AnnualReports extends Model {
  segmentSelected: ReportName = 'Profit & Loss'
  annualReportType: ReportType = 'STANDALONE'
  showmore = false
  showsTypes = false
  private readonly loaded: Partial<Record<string, Section<Report>>> = {}

  constructor(
    private readonly company: string | undefined,
    private readonly symbol: string,
  ) {
    super()
  }

  get section(): Section<Report> {
    const { segmentSelected: name, annualReportType: type } = this
    return (this.loaded[`${name} ${type}`] ??= new Section(() => this.fetch(name, type)))
  }

  get table() {
    const { periods = [], rows = [] } = this.section.value.data ?? {}
    const shown = this.showmore ? rows : rows.slice(0, collapsedRows)
    return {
      heads: ['', ...periods.slice(0, 2).map((period) => period && `${period.replace(' ', '\n')}(Cr.) `)],
      rows: shown.map(({ ColumnName, year1, year2 }) => [ColumnName, year1, year2]),
    }
  }

  load() {
    return this.section.load()
  }

  annualReportTabChange(name: ReportName) {
    this.segmentSelected = name
    this.annualReportType = 'STANDALONE'
    this.showmore = false
    return this.load()
  }

  clickChooseAnnual(isOpen: boolean) {
    this.showsTypes = isOpen
  }

  annualReportOpChange(type: ReportType) {
    this.annualReportType = type
    return this.load()
  }

  showprofitlossMore() {
    this.showmore = !this.showmore
  }

  /** Exports all rows and periods of the report on show. */
  async downloadFile() {
    const rows = this.section.value.data?.rows
    if (!rows?.length) return
    const name = `${this.symbol} ${this.segmentSelected} ${this.annualReportType.toLowerCase()}.csv`
    // The mark tells spreadsheets that the text is UTF-8.
    try {
      await download(name, `\ufeff${ConvertToCSV(rows)}`, 'text/csv;charset=utf-8;')
    } catch (error) {
      toastservice.showAtBottom('The report could not be saved. Please try again.')
      throw error
    }
  }

  private async fetch(name: ReportName, type: ReportType): Promise<Report | undefined> {
    if (!this.company) return undefined
    const { read, tail, fields } = reports[name]
    const reply: CDSResponse<Row[]> = await read(
      `${this.company}/${type === 'STANDALONE' ? 'S' : 'C'}${tail}`,
    )
    const [periods, ...lines] = rowsOf(reply)
    if (!periods || !lines.length) return undefined
    const amounts = (row: Row) =>
      fields.map((field) => CommonMethods.getNumberWithCurrencyFormat(row[field])) as [string, string, string]
    return {
      periods: fields.map((field) => periodText(periods[field] ?? '')),
      rows: lines.map((row) => {
        const [year1, year2, year3] = amounts(row)
        return { ColumnName: row['ColumnName'] ?? '', year1, year2, year3 }
      }),
    }
  }
}
