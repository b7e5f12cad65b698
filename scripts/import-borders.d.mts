// Types of what the tests import from import-borders.mjs.
import type { Rule } from 'eslint'

export const importBorders: Rule.RuleModule
export function checkImport(file: string, specifier: string, isTypeOnly?: boolean): string | undefined
