export { decodeAndRepair } from './decode-and-repair.ts'
export { migrateFonts } from './migrate-fonts.ts'
