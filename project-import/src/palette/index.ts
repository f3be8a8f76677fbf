export { bindPaletteTargets } from './bind-palette.ts'
export { type PaletteScope, paletteScopes, PROJECT_OWNER_ID } from './palette-scopes.ts'
export { parsePaletteSlots } from './palette-slots.ts'
