export { mixToMono } from './mix-to-mono.ts'
export { takeRowPlacement } from './take-row-placement.ts'
