import { enableCompileCache } from 'node:module'

import { COMPILE_CACHE } from './compile-cache.ts'

// It serves what is imported after this line only.
enableCompileCache(COMPILE_CACHE)
const { startKavrix } = await import('./start-kavrix.ts')
process.exitCode = await startKavrix(process.argv)
