import { lazy, Suspense } from 'react'

import { ChatPageFrame } from '../../features/chat-kit/index.ts'
import { useUser } from '../../foundation/session/index.ts'
import type { RecordChatProps } from './screens/record-chat-screen.tsx'

const RecordChatScreen = lazy(async () => ({
  default: (await import('./screens/record-chat-screen.tsx')).RecordChatScreen,
}))

export function RecordChatEntry(props: RecordChatProps) {
  const frame = <ChatPageFrame>{null}</ChatPageFrame>
  // What the person has written before is stored under their name.
  if (!useUser().user) return frame
  return (
    <Suspense fallback={frame}>
      <RecordChatScreen {...props} />
    </Suspense>
  )
}
