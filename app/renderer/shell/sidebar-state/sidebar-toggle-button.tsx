import { PanelLeftIcon } from 'lucide-react'
import type { ReactElement } from 'react'

import { Button, cn } from '../../design-system/index.ts'

export type SidebarToggleButtonProps = {
  label: string
  icon?: ReactElement
  onToggle: () => void
  className?: string
}

export function SidebarToggleButton({
  label,
  icon = <PanelLeftIcon />,
  onToggle,
  className,
}: SidebarToggleButtonProps) {
  return (
    <Button
      variant="ghost"
      intent="neutral"
      size="icon"
      shape="pill"
      aria-label={label}
      aria-keyshortcuts="["
      className={cn('size-7 [&_svg]:size-4', className)}
      onClick={onToggle}
    >
      {icon}
    </Button>
  )
}
