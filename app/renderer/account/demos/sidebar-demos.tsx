/*
 * Feeds the sidebar with demos ordered by the user's content type; a missing user, preference or
 * type counts as null and gives the default order.
 */
import { useUser } from '../../foundation/session/index.ts'
import { DemoSidebarEntries } from '../../shell/demos/index.ts'
import { demoMenuFor } from './demo-menu.ts'

export function SidebarDemos() {
  const { user } = useUser()
  const entries = demoMenuFor(user?.preferences?.contentType ?? null)
  return <DemoSidebarEntries entries={entries} layout="rows" />
}
