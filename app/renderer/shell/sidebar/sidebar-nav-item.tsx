/*
 * Draws one row of the sidebar's navigation: a link by default, a button when a click handler is
 * given. Label and trailing content fade out but stay in the layout when the sidebar is collapsed,
 * so the icon does not move while the width animates. The shared sidebar state decides that look,
 * whereas the tooltip goes by the isCollapsed prop.
 */
import type { LucideIcon } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Link } from 'react-router'

import { cn, Tooltip, TooltipContent, TooltipTrigger, tv } from '../../design-system/index.ts'
import { useOptionalSidebar } from '../sidebar-state/index.ts'

const navItemVariants = tv({
  base: 'focus-ring focus-visible:-outline-offset-3 mx-0.5 flex h-8 w-[calc(var(--sidebar-width)-21px)] items-center gap-2.5 overflow-hidden rounded-large p-2 text-left text-body-2 transition-[width,color,background-color] duration-160 ease-sidebar',
  variants: {
    isActive: {
      true: 'bg-neutral-container font-medium text-on-surface',
      false: 'text-on-surface-muted hover:bg-wash/5 hover:text-on-surface',
    },
  },
})

export type SidebarNavItemProps = {
  icon: LucideIcon
  label: string
  href?: string
  active?: boolean
  isCollapsed?: boolean
  /** Makes the row a button. */
  onClick?: () => void
  trailing?: ReactNode
  hasTooltip?: boolean
}

export function SidebarNavItem({
  icon: Drawing,
  label,
  href = '#',
  active = false,
  isCollapsed = false,
  onClick,
  trailing,
  hasTooltip = true,
}: SidebarNavItemProps) {
  const sidebar = useOptionalSidebar()
  const [isTooltipOpen, setTooltipOpen] = useState(false)
  // The shared state wins even when it says false, since ?? falls through only on null or
  // undefined. The prop counts where there is no shared state.
  const looksCollapsed = sidebar?.isCollapsed ?? isCollapsed
  const className = navItemVariants({ isActive: active })
  const content = (
    <>
      <Drawing aria-hidden className="size-4.5 shrink-0" />
      <span
        className={cn(
          'origin-left whitespace-nowrap transition-[opacity,scale,translate] duration-150',
          looksCollapsed && '-translate-x-0.5 scale-96 opacity-0',
        )}
      >
        {label}
      </span>
      {trailing && (
        <span
          className={cn(
            'ml-auto transition-[opacity,scale,filter] duration-100',
            looksCollapsed && 'scale-50 opacity-0 blur-xs',
          )}
        >
          {trailing}
        </span>
      )}
    </>
  )
  const row = onClick ? (
    <button type="button" className={className} onClick={onClick}>
      {content}
    </button>
  ) : (
    <Link to={href} aria-current={active ? 'page' : undefined} className={className}>
      {content}
    </Link>
  )

  // The bare row lets a caller wrap it in a hover surface of its own.
  if (!hasTooltip) return row
  // Hover is still recorded while the sidebar is in transition, so a tooltip held back by it can
  // open at the end without a new hover.
  const mayShowTooltip = isCollapsed && !sidebar?.isTransitioning
  return (
    <Tooltip delay={0} open={isTooltipOpen && mayShowTooltip} onOpenChange={setTooltipOpen}>
      <TooltipTrigger asChild>{row}</TooltipTrigger>
      <TooltipContent side="right">{label}</TooltipContent>
    </Tooltip>
  )
}
