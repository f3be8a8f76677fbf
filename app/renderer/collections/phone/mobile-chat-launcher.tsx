import { MessageSquareIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TitledBottomSheet } from '../../clip-tools/studio/index.ts'
import { Button } from '../../design-system/index.ts'
import { ChatPlaceholder } from '../waiting/index.ts'

export function MobileChatLauncher({ chat }: { chat: ReactNode }) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button
        variant="tinted"
        intent="basic"
        shape="pill"
        className="[anchor-name:--bottom-navigation] mx-3 my-2 justify-start text-body-2 font-normal"
        onClick={() => setOpen(true)}
      >
        <MessageSquareIcon aria-hidden />
        {t('chat_placeholder')}
      </Button>
      <TitledBottomSheet open={isOpen} onOpenChange={setOpen} title={t('chat')}>
        <div className="flex h-full min-h-0 flex-1 flex-col">{chat || <ChatPlaceholder />}</div>
      </TitledBottomSheet>
    </>
  )
}
