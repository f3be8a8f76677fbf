export { createXxHash128 } from './xxhash128.ts'
