// Types of what the TypeScript files import from setup.mjs.
export function findChromium(): string | undefined
export function build(
  folder: string,
  options?: string[],
  env?: Record<string, string>,
): Promise<{ code: number; output: string }>
export const releaseSettings: Record<string, string>
