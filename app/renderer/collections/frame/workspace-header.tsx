import { MessageSquareIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../design-system/index.ts'
import { ProjectModeSwitch } from '../../editor/parts/index.ts'
import { SidebarExpandButton } from '../../shell/sidebar/index.ts'
import { MainHeader } from './workspace-frame.tsx'

type WorkspaceHeaderProps = {
  title: string
  stepper: ReactNode
  editorHref: string | null
  isChatHidden: boolean
  onShowChat: () => void
  /** Beside the title. */
  notice?: ReactNode
  action?: ReactNode
}

export function WorkspaceHeader({
  title,
  stepper,
  editorHref,
  isChatHidden,
  onShowChat,
  notice,
  action,
}: WorkspaceHeaderProps) {
  const { t } = useTranslation('workspace')
  return (
    <MainHeader>
      <div className="flex h-9 min-w-0 flex-1 items-center gap-2 @max-xl:basis-full">
        {isChatHidden && <SidebarExpandButton />}
        {isChatHidden && (
          <Button size="sm" variant="tinted" intent="basic" onClick={onShowChat}>
            <MessageSquareIcon aria-hidden />
            {t('project.chat')}
          </Button>
        )}
        <h1 title={title} className="truncate pl-1 text-body-1 font-semibold">
          {title}
        </h1>
        {notice}
      </div>
      {stepper}
      <div className="ml-auto flex items-center gap-2">
        {editorHref && <ProjectModeSwitch mode="render" editor={{ href: editorHref }} />}
        {action}
      </div>
    </MainHeader>
  )
}
