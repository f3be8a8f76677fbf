/*
 * Renders the timeline's context menu from the store's `contextMenu` state, hung on a zero-size
 * trigger fixed at the stored coordinates. Closing the menu hides it through the store, and a
 * chosen option runs through the host.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '../../../design-system/index.ts'
import { useTimeline, useTimelineState } from '../state/index.ts'

export function TimelineContextMenu() {
  const { host, store } = useTimeline()
  const menu = useTimelineState((state) => state.contextMenu)
  if (!menu) return null
  // The key is made of the coordinates, so a menu asked for at another point is mounted afresh
  // there.
  return (
    <DropdownMenu
      key={`${menu.x}:${menu.y}`}
      open
      modal={false}
      onOpenChange={(isOpen) => !isOpen && store.hideContextMenu()}
    >
      <DropdownMenuTrigger
        aria-hidden
        tabIndex={-1}
        className="fixed size-0"
        style={{ left: menu.x, top: menu.y }}
      />
      <DropdownMenuContent sideOffset={2} finalFocus={false} className="max-h-50">
        {menu.options.map(({ title, icon, onClick }) => (
          <DropdownMenuItem key={title} onSelect={() => host.run(onClick)}>
            {icon}
            {title}
          </DropdownMenuItem>
        ))}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}
