export { createXxHash128 } from './xxhash128.ts'
export type { XxHash128 } from './xxhash128.ts'
