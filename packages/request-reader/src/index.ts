export { type Passage, type Understanding, understandingOf } from './reader.ts'
