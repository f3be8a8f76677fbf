export { bindPaletteTargets } from './bind-palette.ts'
export { type PaletteScope, paletteScopes } from './palette-scopes.ts'
export { parsePaletteSlots } from './palette-slots.ts'
