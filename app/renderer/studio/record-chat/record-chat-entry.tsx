import { lazy, Suspense } from 'react'

import { ChatPageFrame } from '../../features/chat-kit/index.ts'
import type { RecordChatProps } from './screens/record-chat-screen.tsx'

const RecordChatScreen = lazy(async () => ({
  default: (await import('./screens/record-chat-screen.tsx')).RecordChatScreen,
}))

export function RecordChatEntry(props: RecordChatProps) {
  return (
    <Suspense fallback={<ChatPageFrame>{null}</ChatPageFrame>}>
      <RecordChatScreen {...props} />
    </Suspense>
  )
}
