import { readIn } from './reading-thread.ts'

await readIn('topics')
