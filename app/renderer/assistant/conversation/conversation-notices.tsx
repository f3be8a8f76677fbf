import type { UseQueryResult } from '@tanstack/react-query'
import { RotateCwIcon } from 'lucide-react'
import { AnimatePresence, motion } from 'motion/react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button } from '../../design-system/index.ts'
import { type Conversation, isConversationNotFound } from '../../foundation/api/index.ts'
import { ResumeUploadsBanner } from './resume-uploads-banner.tsx'

const FADING = {
  initial: { opacity: 0 },
  animate: { opacity: 1 },
  exit: { opacity: 0 },
  transition: { duration: 0.2 },
}

export function ConversationNotices({
  query,
  isBusy,
}: {
  query: UseQueryResult<Conversation>
  isBusy: boolean
}) {
  const { t } = useTranslation('assistant')
  const { data: thread, error, refetch } = query
  const isMissing = isConversationNotFound(error)
  return (
    <>
      {thread && <ResumeUploadsBanner thread={thread} />}
      <AnimatePresence initial={false}>
        {error && (
          <motion.div key="error" {...FADING}>
            <AlertBanner intent="danger">
              <span className="flex-1">
                {t(isMissing ? 'thread.not_found' : 'thread.load_failed')}
              </span>
              {!isMissing && (
                <Button variant="tinted" intent="basic" size="sm" onClick={() => void refetch()}>
                  <RotateCwIcon />
                  {t('try_again')}
                </Button>
              )}
            </AlertBanner>
          </motion.div>
        )}
        {isBusy && (
          <motion.p
            key="busy"
            role="status"
            className="text-center text-caption text-on-surface-muted"
            {...FADING}
          >
            {t('composer.busy')}
          </motion.p>
        )}
      </AnimatePresence>
    </>
  )
}
