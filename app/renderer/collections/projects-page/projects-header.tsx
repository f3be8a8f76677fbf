import { FolderPlusIcon, PlusIcon } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'

import { Button, cn } from '../../design-system/index.ts'
import { useAppPaths } from '../../foundation/locale/index.ts'
import type { DropTarget } from '../../shell/project-tree/index.ts'

export type ProjectsHeaderProps = {
  /** Without one the page shows the top of the library. */
  folderName: string | undefined
  onLeaveFolder: () => void
  /** Takes projects out of their folders. */
  dropTarget: DropTarget
  isDropOver: boolean
  onNewFolder: () => void
}

export function ProjectsHeader({
  folderName,
  onLeaveFolder,
  dropTarget,
  isDropOver,
  onNewFolder,
}: ProjectsHeaderProps) {
  const { t } = useTranslation('workspace')
  const { home } = useAppPaths()
  const title = t('projects.title')
  const heading = useFocusAfterStep(folderName !== undefined)
  return (
    <header className="flex flex-wrap items-center justify-between gap-3 sm:flex-nowrap">
      <h1
        ref={heading}
        tabIndex={-1}
        className="outline-none flex min-w-0 items-center gap-2 text-headline-1 font-semibold"
      >
        {folderName === undefined && title}
        {folderName !== undefined && (
          <>
            <button
              type="button"
              onClick={onLeaveFolder}
              className={cn(
                'focus-ring -mx-2 rounded-large px-2 text-on-surface-muted transition-colors hover:text-on-surface',
                isDropOver && 'bg-main/10 text-main inset-ring-1 inset-ring-main',
              )}
              {...dropTarget}
            >
              {title}
            </button>
            <span aria-hidden className="text-on-surface-muted">
              /
            </span>
            <span className="truncate" title={folderName}>
              {folderName}
            </span>
          </>
        )}
      </h1>
      <div className="flex shrink-0 gap-2">
        <Button variant="tinted" intent="basic" size="sm" onClick={onNewFolder}>
          <FolderPlusIcon />
          {t('projects.new_folder')}
        </Button>
        <Button asChild size="sm">
          <Link to={home}>
            <PlusIcon />
            {t('projects.new_project')}
          </Link>
        </Button>
      </div>
    </header>
  )
}

/** What was pressed to enter or leave a folder is gone then, and would leave the focus nowhere. */
function useFocusAfterStep(isInFolder: boolean) {
  const heading = useRef<HTMLHeadingElement>(null)
  const wasInFolder = useRef(isInFolder)
  useEffect(() => {
    if (wasInFolder.current !== isInFolder) heading.current?.focus()
    wasInFolder.current = isInFolder
  }, [isInFolder])
  return heading
}
