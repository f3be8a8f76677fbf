export type { ChatProject } from '../thread/index.ts'
export { ConversationPage } from './conversation-page.tsx'
