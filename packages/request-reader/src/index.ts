export { type Passage, type Understanding, understandingOf, type Wish } from './reader.ts'
