export type { ChatProject } from '../../features/conversations/index.ts'
export { ConversationPage } from './conversation-page.tsx'
