import { enableCompileCache } from 'node:module'

import { COMPILE_CACHE } from './compile-cache.ts'

// It serves what is imported after this line only.
enableCompileCache(COMPILE_CACHE)
const { startKavrix } = await import('./start-kavrix.ts')
try {
  process.exitCode = await startKavrix(process.argv)
} catch (error) {
  console.error(`Kavrix could not start: ${error instanceof Error ? error.message : String(error)}`)
  // Everything that runs by then ends with this process.
  process.exit(1)
}
