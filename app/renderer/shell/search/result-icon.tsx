/*
 * Picks the icon for a search result and hands all other props on to it. Projects and folders have
 * one icon per kind, while pages and themes are told apart by their id.
 */
import {
  CalendarDaysIcon,
  ClapperboardIcon,
  FolderIcon,
  FoldersIcon,
  HouseIcon,
  type LucideProps,
  MonitorIcon,
  MoonIcon,
  SunIcon,
} from 'lucide-react'

import type { SearchResult } from './search-groups.ts'

/**
 * Pages and themes share this table, so their ids must stay distinct from each other.
 */
const ICONS = {
  home: HouseIcon,
  projects: FoldersIcon,
  calendar: CalendarDaysIcon,
  light: SunIcon,
  dark: MoonIcon,
  system: MonitorIcon,
}

/**
 * SVG props already have a text attribute called result, which would clash with this one.
 */
type ResultIconProps = Omit<LucideProps, 'result'> & { result: SearchResult }

export function ResultIcon({ result, ...rest }: ResultIconProps) {
  if (result.kind === 'project') return <ClapperboardIcon {...rest} />
  if (result.kind === 'folder') return <FolderIcon {...rest} />
  // The capital letter matters: JSX would take a lower-case name for an HTML tag.
  const Drawing = ICONS[result.id]
  return <Drawing {...rest} />
}
