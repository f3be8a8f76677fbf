import type { ReactNode } from 'react'

import { EmptyStateCard } from '../../design-system/index.ts'
import { useDocumentTitle } from '../../shell/page/index.ts'
import { SidebarExpandButton } from '../../shell/sidebar/index.ts'
import { WorkspaceFrame } from './workspace-frame.tsx'

type UnavailablePageProps = {
  title: string
  description?: string
  testId?: string
  children?: ReactNode
}

export function UnavailablePage(card: UnavailablePageProps) {
  useDocumentTitle(card.title)
  return (
    <WorkspaceFrame>
      <div className="relative grid flex-1 place-items-center p-6">
        <div className="absolute top-2.5 left-3 max-lg:hidden">
          <SidebarExpandButton />
        </div>
        <div className="w-full max-w-md">
          <EmptyStateCard illustration="/images/icons/search-empty.svg" {...card} />
        </div>
      </div>
    </WorkspaceFrame>
  )
}
