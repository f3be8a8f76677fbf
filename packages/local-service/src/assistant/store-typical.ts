import { storeTypical } from './typical-questions.ts'

// Run this with Node after `content/questions.json` has changed.
await storeTypical()
process.exit()
