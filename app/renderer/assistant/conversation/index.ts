export type { ChatProject } from '../thread/index.ts'
export { ConversationPage } from './conversation-page.tsx'
export { ConversationTitle, useConversationTitle } from './conversation-title.tsx'
export { useConversationTabStatus } from './use-conversation-tab-status.ts'
