import { useState } from 'react'

import { cn } from '../../design-system/index.ts'
import { ProjectOptions } from '../../shell/project-tree/index.ts'
import type { ProjectEntryProps } from './project-entry.ts'

type ProjectMenuProps = Pick<ProjectEntryProps, 'item' | 'actions'> & { className?: string }

/** Shows while its entry is in use, and always where nothing hovers. */
export function ProjectMenu({ item, actions, className }: ProjectMenuProps) {
  const [isOpen, setOpen] = useState(false)
  return (
    <ProjectOptions
      isGenerating={item.isGenerating}
      onRename={() => actions.rename(item)}
      onMove={() => actions.move(item)}
      onDelete={() => actions.remove(item)}
      isOpen={isOpen}
      onOpenChange={setOpen}
      className={cn(
        'size-8 shrink-0 opacity-0 group-hover/entry:opacity-100 group-has-focus-visible/entry:opacity-100 data-popup-open:opacity-100 [@media(hover:none)]:opacity-100',
        className,
      )}
    />
  )
}
