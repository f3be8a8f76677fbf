export { keepReadings, type Readings, readingsSoFar } from './ensemble.ts'
export { understandingOf } from './reader.ts'
export type { Passage, Understanding, Wish } from './understanding.ts'
