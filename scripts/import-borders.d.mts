// Types of what the tests import from import-borders.mjs.
export function checkImport(file: string, specifier: string, isTypeOnly?: boolean): string | undefined
