export { type ChatProject, projectHeaderOf, withProjectHeader } from './project-header.ts'
export { ThreadLoading } from './thread-loading.tsx'
export { ThreadMessages } from './thread-messages.tsx'
export { runIdsOf } from './thread-rows.ts'
