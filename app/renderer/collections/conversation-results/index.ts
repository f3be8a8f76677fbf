export { ConversationResultsRoute } from './assistant-workspace.tsx'
