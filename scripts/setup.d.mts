// Types of what the TypeScript files import from setup.mjs.
export function findChromium(): string | undefined
