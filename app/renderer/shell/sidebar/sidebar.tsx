/*
 * Lays out the sidebar from top to bottom: header, navigation, scrolling project tree and footer.
 * The shared sidebar state says whether it is collapsed, and the variant picks how the box
 * behaves. The outer box changes its width while the inner column keeps the expanded one, so
 * collapsing clips the contents and does not wrap them anew.
 */
import { useContext } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, tv } from '../../design-system/index.ts'
import { PanelResizeHandle, useWorkspacePanels } from '../panels/index.ts'
import { SidebarTree } from '../project-tree/index.ts'
import { useSidebar } from '../sidebar-state/index.ts'
import { SidebarExtrasContext } from './sidebar-extras.ts'
import { SidebarHeader } from './sidebar-header.tsx'
import { SidebarNav } from './sidebar-nav.tsx'
import { useKeptScroll } from './use-kept-scroll.ts'

const IN_PAGE =
  'sticky top-0 h-dvh w-(--sidebar-width) border-r border-outline bg-surface transition-[width] duration-160 ease-sidebar motion-reduce:transition-none'

/**
 * A foldaway takes its zero width from a data-sidebar attribute on an ancestor, not from a prop.
 * The peek redefines --sidebar-width because the navigation rows compute their width from it: with
 * an expanded width of 260px a row is 239px wide, even though the page's own sidebar is folded.
 */
const sidebarVariants = tv({
  base: 'group/sidebar relative z-20 shrink-0',
  variants: {
    variant: {
      rail: IN_PAGE,
      foldaway: `${IN_PAGE} in-data-[sidebar=collapsed]:w-0 in-data-[sidebar=collapsed]:border-r-0`,
      peek: 'fixed top-13 bottom-2 left-2 z-sticky w-(--sidebar-expanded-width) overflow-hidden rounded-panel border border-outline bg-surface shadow-medium transition-[opacity,translate] duration-150 starting:-translate-x-2 starting:opacity-0 [--sidebar-width:var(--sidebar-expanded-width)]',
    },
    isResizing: { true: 'transition-none' },
  },
})

export type SidebarProps = {
  /**
   * `rail` shrinks to a column of icons, `foldaway` disappears when collapsed, and `peek` floats
   * above the page while the pointer looks in.
   */
  variant?: 'rail' | 'foldaway' | 'peek'
}

export function Sidebar({ variant = 'rail' }: SidebarProps) {
  const { t } = useTranslation('workspace')
  const { isCollapsed, setIsCollapsed, hasMounted } = useSidebar()
  const { draggingPanel } = useWorkspacePanels()
  // Both are optional, and nothing is drawn for one that the context leaves out.
  const { ListEnd, Footer } = useContext(SidebarExtrasContext)
  const treeScroller = useKeptScroll()
  // During a drag of the resize handle the width has to follow the pointer at once, so the
  // transition is switched off.
  const className = sidebarVariants({ variant, isResizing: draggingPanel === 'sidebar' })
  // An empty box with the same classes holds the place until the state is ready, so the page
  // beside it does not jump.
  if (!hasMounted) return <div className={className} />

  const isPeek = variant === 'peek'
  // A collapsed foldaway has no width but stays mounted, so inert keeps focus and screen readers
  // out of it. In a collapsed rail the icons remain usable and only the tree is inert.
  return (
    <aside
      aria-label={t('sidebar.label')}
      inert={variant === 'foldaway' && isCollapsed}
      className={className}
    >
      <div className="flex size-full flex-col overflow-clip">
        <div
          className={cn(
            'flex min-h-0 w-[calc(var(--sidebar-expanded-width)-1px)] flex-1 flex-col gap-3 px-2',
            isPeek ? 'pt-2' : 'pt-3.5',
          )}
        >
          {!isPeek && (
            <SidebarHeader
              isCollapsed={isCollapsed}
              onToggle={() => setIsCollapsed(!isCollapsed)}
            />
          )}
          <SidebarNav isCollapsed={isCollapsed} />
          <div
            ref={treeScroller}
            data-tree-scroller=""
            inert={isCollapsed}
            className={cn(
              '-mx-2 min-h-0 flex-1 overflow-y-auto overscroll-contain pb-4 pl-2.5 transition-opacity duration-150 [scrollbar-gutter:stable]',
              isCollapsed && 'opacity-0',
            )}
          >
            <div className="flex min-h-full flex-col gap-6">
              <div className="grid flex-1 grid-cols-1">
                <SidebarTree />
              </div>
              {ListEnd && (
                <div>
                  <ListEnd />
                </div>
              )}
            </div>
          </div>
        </div>
        <div className="w-(--sidebar-width) border-t border-outline p-2">
          {Footer && <Footer isCollapsed={isCollapsed} />}
        </div>
      </div>
      {/* Last, so that the keyboard meets the navigation first. */}
      {!isPeek && <PanelResizeHandle panel="sidebar" label={t('panels.sidebar_width')} />}
    </aside>
  )
}
