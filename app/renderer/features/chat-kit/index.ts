export { ChatColumn } from './chat-column.tsx'
export { ChatPageFrame, ChatPanelFrame } from './chat-frames.tsx'
export { ChatComposer, type KeptDraft, type RestoredDraft } from './composer/chat-composer.tsx'
export {
  COMPOSER_MORPH_ID,
  ComposerForm,
  ComposerTextBox,
  SendButton,
} from './composer/composer-parts.tsx'
export { useWindowFileDrop } from './composer/use-window-file-drop.ts'
export { AssistantMark } from './thread/assistant-mark.tsx'
export { ChatBubble, UserChatBubble } from './thread/chat-bubble.tsx'
export { ChatThreadLayout } from './thread/chat-thread-layout.tsx'
export { piecesOf, REVEAL_STEP_MS, RevealedText } from './thread/revealed-text.tsx'
export { ThinkingStatus } from './thread/thinking-status.tsx'
