import { memo } from 'react'
import { Link } from 'react-router'

import { cn } from '../../design-system/index.ts'
import { draggingPropsOf, type ProjectEntryProps, toggleInsteadOfOpening } from './project-entry.ts'
import { ProjectMenu } from './project-menu.tsx'
import { ProjectName } from './project-name.tsx'
import { ProjectPicture } from './project-picture.tsx'

export const ProjectRow = memo(function ProjectRow(props: ProjectEntryProps) {
  const { item, href, edited, isChecked, isDropOver, actions } = props
  return (
    <li
      className={cn(
        '[contain-intrinsic-height:auto_3.5rem] [content-visibility:auto]',
        'group/entry flex items-center gap-1 rounded-large pr-2 transition-colors hover:bg-wash/4',
        isChecked && 'bg-main/10 inset-ring-1 inset-ring-main hover:bg-main/10',
        isDropOver && 'inset-ring-2 inset-ring-main',
      )}
      {...draggingPropsOf(props)}
    >
      <Link
        to={href}
        draggable={false}
        className="focus-ring focus-visible:-outline-offset-3 flex min-w-0 flex-1 items-center gap-3 rounded-large p-2"
        onClick={(event) => toggleInsteadOfOpening(event, props)}
      >
        <span className="h-10 w-16 shrink-0 overflow-hidden rounded-medium bg-surface-variant">
          <ProjectPicture item={item} width={64} height={40} />
        </span>
        <ProjectName item={item} edited={edited} />
      </Link>
      <ProjectMenu item={item} actions={actions} />
    </li>
  )
})
