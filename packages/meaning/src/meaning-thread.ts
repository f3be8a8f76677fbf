import { readIn } from './reading-thread.ts'

await readIn('learnt')
