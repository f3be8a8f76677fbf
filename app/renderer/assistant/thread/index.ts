export { ThreadLoading } from './thread-loading.tsx'
export { ThreadMessages } from './thread-messages.tsx'
export { runIdsOf } from './thread-rows.ts'
