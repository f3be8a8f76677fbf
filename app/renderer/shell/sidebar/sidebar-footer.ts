import { type ComponentType, createContext } from 'react'

export type SidebarFooter = ComponentType<{ isCollapsed: boolean }>

/** What stands at the foot of every sidebar; the layout above the screens hands it in. */
export const SidebarFooterContext = createContext<SidebarFooter | undefined>(undefined)
