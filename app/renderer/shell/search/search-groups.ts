/*
 * Turns a query and lists of projects, folders, destinations and themes into labelled groups of
 * search results. One matcher is made from the query and tried on the names of projects and
 * folders, and on the titles plus fixed keywords of destinations and themes. The groups come in a
 * fixed order, and those without results are dropped. The kind field tells the result shapes
 * apart, so code that draws them can narrow on it.
 */
import type { ThemePreference } from '../../foundation/theme/index.ts'
import { type FolderView, searchMatcher, type SidebarItem } from '../library/index.ts'

export type DestinationId = 'home' | 'projects' | 'calendar'

export type SearchResult =
  | { kind: 'project'; id: string; title: string; href: string; project: SidebarItem }
  | { kind: 'folder'; id: string; title: string; href: string; count: number }
  | { kind: 'navigate'; id: DestinationId; title: string; href: string }
  | { kind: 'theme'; id: ThemePreference; title: string; isActive: boolean }

export type SearchGroup = {
  label: 'projects' | 'folders' | 'navigate' | 'theme'
  results: SearchResult[]
}

export type DestinationResult = Extract<SearchResult, { kind: 'navigate' }>
export type ThemeResult = Extract<SearchResult, { kind: 'theme' }>

const SEARCH_PROJECT_LIMIT = 6
const SEARCH_FOLDER_LIMIT = 3

/** Words that find an entry besides its title, whatever the language. */
const SEARCH_KEYWORDS: Readonly<Record<DestinationId | ThemePreference, readonly string[]>> = {
  home: ['home'],
  projects: ['projects', 'library'],
  calendar: ['calendar', 'schedule'],
  light: ['light mode', 'theme', 'appearance'],
  dark: ['dark mode', 'theme', 'appearance'],
  system: ['system theme', 'theme', 'appearance', 'auto'],
}

export type SearchSources = {
  projects: readonly SidebarItem[]
  folders: readonly FolderView[]
  /** From a collection's id to its folder's. */
  folderOf: ReadonlyMap<string, string>
  destinations: readonly DestinationResult[]
  themes: readonly ThemeResult[]
  query: string
  projectHref: (project: SidebarItem) => string
  foldersHref: string
}

export function buildSearchGroups({
  projects,
  folders,
  folderOf,
  destinations,
  themes,
  query,
  projectHref,
  foldersHref,
}: SearchSources): SearchGroup[] {
  const matches = searchMatcher(query)
  // The id picks the keywords, so "schedule" is tried for the calendar even where its translated
  // title is another word.
  const isMatch = ({ title, id }: DestinationResult | ThemeResult) =>
    [title, ...SEARCH_KEYWORDS[id]].some(matches)

  const groups: SearchGroup[] = [
    {
      label: 'projects',
      results: firstMatches(projects, matches, SEARCH_PROJECT_LIMIT).map((project) => {
        const { id, name: title } = project
        return { kind: 'project', id, title, href: projectHref(project), project }
      }),
    },
    {
      label: 'folders',
      results: firstMatches(folders, matches, SEARCH_FOLDER_LIMIT).map(({ id, name: title }) => {
        // Counts how many collections map to this folder: with a→f1, b→f1 and c→f2, folder f1 gets
        // 2. The whole map is walked again for each folder shown, which the folder limit keeps to
        // three walks.
        const count = [...folderOf.values()].filter((folderId) => folderId === id).length
        return { kind: 'folder', id, title, href: foldersHref, count }
      }),
    },
    { label: 'navigate', results: destinations.filter(isMatch) },
    { label: 'theme', results: themes.filter(isMatch) },
  ]
  return groups.filter(({ results }) => results.length > 0)
}

function firstMatches<Entry extends { name: string }>(
  entries: readonly Entry[],
  matches: (text: string) => boolean,
  limit: number,
): Entry[] {
  const found: Entry[] = []
  for (const entry of entries) {
    // Checked before the next entry is tried, so the scan stops at the limit. The results are the
    // first matches in the order given, not a ranking.
    if (found.length === limit) break
    if (matches(entry.name)) found.push(entry)
  }
  return found
}
