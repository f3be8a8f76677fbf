/*
 * Builds the overflow menu of a row from a flat list of items. Harmless items come first and
 * dangerous ones last, so callers needn't sort them.
 */
import { EllipsisIcon } from 'lucide-react'

import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuTrigger,
  IconButton,
} from '../../design-system/index.ts'

export type RowMenuItem = { label: string; onSelect: () => void; isDanger?: boolean }

type RowMenuProps = {
  ariaLabel: string
  items: readonly RowMenuItem[]
  size?: 'md' | 'sm' | 'xs'
  triggerClassName?: string
  onOpenChange?: (isOpen: boolean) => void
}

export function RowMenu({ ariaLabel, items, size = 'md', ...props }: RowMenuProps) {
  // Order within each group is kept: delete, download, with delete marked dangerous, becomes
  // download, a separator, delete. The separator appears only when both groups have items.
  const plain = items.filter(({ isDanger }) => !isDanger)
  const dangerous = items.filter(({ isDanger }) => isDanger)
  return (
    <DropdownMenu modal={false} onOpenChange={props.onOpenChange}>
      <DropdownMenuTrigger asChild>
        <IconButton
          variant="ghost"
          size={size}
          aria-label={ariaLabel}
          className={props.triggerClassName}
        >
          <EllipsisIcon />
        </IconButton>
      </DropdownMenuTrigger>
      <DropdownMenuContent collisionPadding={12} className="min-w-44">
        {plain.map(menuItemOf)}
        {plain.length > 0 && dangerous.length > 0 && <DropdownMenuSeparator />}
        {dangerous.map(menuItemOf)}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

/**
 * The label doubles as the React key, so two items in the same group must not share one.
 */
function menuItemOf({ label, onSelect, isDanger }: RowMenuItem) {
  return (
    <DropdownMenuItem
      key={label}
      onSelect={onSelect}
      className={isDanger ? 'text-error' : undefined}
    >
      {label}
    </DropdownMenuItem>
  )
}
