/*
 * Imitates the start of a chat: the user's request, an answer to it, and a line that shows either
 * work in progress or that the result is ready. The lines enter one after another while waiting.
 * Once ready, only the last line is animated, as the first two may already have been on screen.
 */
import { motion, useReducedMotion } from 'motion/react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { ShimmerText } from '../../design-system/index.ts'
import { UserChatBubble } from '../../features/chat-kit/index.ts'
import { storedCollectionPrompt } from '../screen/index.ts'

type WaitingConversationProps = {
  collectionId: string
  title: string | null
  isEdit: boolean
  isReady: boolean
}

/** Stands in for the chat of a collection that has no conversation. */
export function WaitingConversation({
  collectionId,
  title,
  isEdit,
  isReady,
}: WaitingConversationProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const isStill = useReducedMotion()
  // Read once on mount; a later change of the collection id alone would not read it again. Without
  // a prompt the bubble falls back to the title, then to a general text.
  const [prompt] = useState(() => storedCollectionPrompt(collectionId))
  // Part of the text keys: "edit" gives waiting_edit, waiting_edit_status and ready_edit.
  const work = isEdit ? 'edit' : 'clips'
  // Returns no motion props when the user prefers reduced motion, so the lines are simply there. A
  // y of 0 only fades in.
  const entering = (delay: number, y = 8) =>
    isStill
      ? {}
      : {
          initial: { opacity: 0, y },
          animate: { opacity: 1, y: 0 },
          transition: { delay, duration: 0.3 },
        }
  return (
    <>
      <motion.div className="flex justify-end" {...(!isReady && entering(0))}>
        <UserChatBubble>{prompt || title || t('waiting_request')}</UserChatBubble>
      </motion.div>
      <motion.p className="text-body-1" {...(!isReady && entering(0.4))}>
        {t(`waiting_${work}`)}
      </motion.p>
      {isReady ? (
        <motion.p key="ready" className="text-body-1" {...entering(0.5)}>
          {t(`ready_${work}`)}
        </motion.p>
      ) : (
        <motion.p role="status" className="text-body-1" {...entering(0.8, 0)}>
          <ShimmerText className="mx-0">{t(`waiting_${work}_status`)}</ShimmerText>
        </motion.p>
      )}
    </>
  )
}
