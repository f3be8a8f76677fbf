export { bindPaletteTargets } from './bind-palette.ts'
export { type PaletteScope, paletteScopes, PROJECT_OWNER_ID } from './palette-scopes.ts'
export { boundPaletteSlots, parsePaletteSlots } from './palette-slots.ts'
