export { ChatPlaceholder } from './chat-placeholder.tsx'
export { CollectionCancelRunButton } from './collection-cancel-run-button.tsx'
export { WaitingConversation } from './waiting-conversation.tsx'
export { WaitingWorkspace } from './waiting-workspace.tsx'
