import { PanelLeftCloseIcon } from 'lucide-react'
import { type ReactNode, type Ref, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, IconButton } from '../../design-system/index.ts'
import { ChatPanelFrame } from '../../features/chat-kit/index.ts'
import { useWorkspacePanels } from '../../shell/panels/index.ts'
import { useSidebar } from '../../shell/sidebar-state/index.ts'
import { SidebarExpandButton } from '../../shell/sidebar/index.ts'
import { OutputsChatToggle, type OutputsChatToggleProps } from './outputs-chat-toggle.tsx'

type WorkspaceChatColumnProps = OutputsChatToggleProps & {
  isHidden: boolean
  menu?: ReactNode
  outputs: ReactNode
  chat: ReactNode
  ref?: Ref<HTMLElement>
}

/** The column beside the stage: the results or the chat. */
export function WorkspaceChatColumn({
  isHidden,
  menu,
  outputs,
  chat,
  ref,
  ...toggle
}: WorkspaceChatColumnProps) {
  const { t } = useTranslation('workspace', { keyPrefix: 'project' })
  const { chatWidth, setChatHidden } = useWorkspacePanels()
  const { isCollapsed } = useSidebar()
  return (
    <ChatPanelFrame ref={ref} isSplit isHidden={isHidden} width={chatWidth} label={t('chat')}>
      <div className="flex h-full flex-col" style={{ minWidth: chatWidth }}>
        <header className="flex h-14 shrink-0 items-center gap-1.5 pr-1 pl-3">
          <SidebarExpandButton />
          {isCollapsed && <span aria-hidden className="mr-1 h-4 w-px shrink-0 bg-outline" />}
          <OutputsChatToggle {...toggle} />
          <div className="ml-auto flex shrink-0">
            {menu}
            <IconButton
              size="sm"
              variant="ghost"
              className="size-8 min-w-8"
              aria-label={t('hide_chat')}
              onClick={() => setChatHidden(true)}
            >
              <PanelLeftCloseIcon />
            </IconButton>
          </div>
        </header>
        <div className="relative min-h-0 flex-1">
          <Pane isShown={toggle.isOutputsOpen}>{outputs}</Pane>
          <Pane isShown={!toggle.isOutputsOpen}>{chat}</Pane>
        </div>
      </div>
    </ChatPanelFrame>
  )
}

/** Stays mounted once it was shown: a half-written message outlives a look at the results. */
function Pane({ isShown, children }: { isShown: boolean; children: ReactNode }) {
  const [wasShown, setWasShown] = useState(isShown)
  if (isShown && !wasShown) setWasShown(true)
  return (
    <div
      inert={!isShown}
      className={cn('absolute inset-0 flex flex-col', !isShown && 'invisible opacity-0')}
    >
      {wasShown && children}
    </div>
  )
}
