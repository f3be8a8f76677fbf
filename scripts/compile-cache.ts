import { join } from 'node:path'

/** Programs of this checkout keep their compiled code here, and start in half the time. */
export const COMPILE_CACHE = join(import.meta.dirname, '..', '.cache', 'compiled')
