import { type ComponentType, createContext } from 'react'

export type SidebarExtras = {
  /** Stands below the projects and scrolls with them. */
  ListEnd?: ComponentType
  Footer?: ComponentType<{ isCollapsed: boolean }>
}

/** What the screens add to every sidebar; the layout above them hands it in. */
export const SidebarExtrasContext = createContext<SidebarExtras>({})
