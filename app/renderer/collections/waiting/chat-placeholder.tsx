/*
 * Lays out a chat with a composer that looks usable but refuses each message. The given
 * conversation fills the thread, or a short introduction if there is none.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../design-system/index.ts'
import { ChatComposer, ChatThreadLayout } from '../../features/chat-kit/index.ts'

type ChatPlaceholderProps = { layout?: 'page' | 'column'; conversation?: ReactNode }

/** For a collection without a conversation: nothing can be sent from it. */
export function ChatPlaceholder({ layout = 'column', conversation }: ChatPlaceholderProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  // The composer is left enabled, so an attempt to send gets an explanation instead of a dead
  // field; false reports that nothing was sent.
  function refuse(): boolean {
    showToast({ status: 'info', title: t('chat_pending') })
    return false
  }
  return (
    <ChatThreadLayout
      layout={layout}
      messages={
        conversation || <p className="text-body-2 text-on-surface-muted">{t('chat_intro')}</p>
      }
      footer={
        <ChatComposer
          label={t('chat')}
          placeholder={t('chat_placeholder')}
          isDisabled={false}
          onSend={refuse}
        />
      }
    />
  )
}
