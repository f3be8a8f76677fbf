/** The pure edits of a clip's document. The hook tool's screen is in `tool`. */

export * from './headline/index.ts'
export * from './layers/index.ts'
export * from './ranges/index.ts'
