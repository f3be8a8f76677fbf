/*
 * Sorts projects into the sections of the sidebar, from which treeRowsOf then makes rows. A
 * project with a folder goes to that folder, and the others are split by the day they were made.
 * Sections come out in a fixed order, and date groups without projects are left out.
 */
import { type Collection, folderCountsOf, type FolderView } from '../library/index.ts'

export type DateGroup = 'today' | 'lastWeek' | 'older'

export type SidebarSection =
  | { kind: 'projects'; group: DateGroup; projects: Collection[] }
  | { kind: 'folders'; folders: { folder: FolderView; projects: Collection[]; count: number }[] }

const WEEK_MS = 7 * 86_400_000

export type SidebarContents = {
  projects: readonly Collection[]
  folders: readonly FolderView[]
  /** From a collection's id to its folder's. */
  folderOf: ReadonlyMap<string, string>
  now?: Date
}

/** Projects outside folders by when they were made, and the folders between the newest and the rest. */
export function buildSidebarSections({
  projects,
  folders,
  folderOf,
  now = new Date(),
}: SidebarContents): SidebarSection[] {
  // Midnight in local time, so "today" follows the person's calendar and not the last 24 hours.
  const dayStart = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime()
  // Projects without a folder gather under the key undefined, which the next step reads.
  const inFolder = Map.groupBy(projects, ({ id }) => folderOf.get(id))
  const loose = Map.groupBy(inFolder.get(undefined) ?? [], ({ createdAt }) =>
    dateGroupOf(Date.parse(createdAt), dayStart),
  )
  const projectsOf = (group: DateGroup): SidebarSection[] => {
    const own = loose.get(group)
    return own ? [{ kind: 'projects', group, projects: own }] : []
  }
  // Counted from the folder map and not from the projects, so a folder's number includes those not
  // loaded yet.
  const counts = folderCountsOf(folderOf)
  const filed = folders.map((folder) => ({
    folder,
    projects: inFolder.get(folder.id) ?? [],
    count: counts.get(folder.id) ?? 0,
  }))
  return [
    ...projectsOf('today'),
    ...(filed.length > 0 ? [{ kind: 'folders', folders: filed } as const] : []),
    ...projectsOf('lastWeek'),
    ...projectsOf('older'),
  ]
}

/** A conversation may have made several collections; its newest stands for all. */
export function oneOfEachConversation(collections: readonly Collection[]): Collection[] {
  // The first collection of a conversation wins, so the input must come newest first. Collections
  // without a conversation all stay.
  const seen = new Set<string>()
  return collections.filter(({ conversationId }) => {
    if (!conversationId) return true
    if (seen.has(conversationId)) return false
    seen.add(conversationId)
    return true
  })
}

/**
 * With now on 20 June, 13 June at 00:00 is still lastWeek and 12 June at 23:59 is older. An
 * unreadable date is NaN, fails both comparisons and ends up as older.
 */
function dateGroupOf(createdAt: number, dayStart: number): DateGroup {
  if (createdAt >= dayStart) return 'today'
  return createdAt >= dayStart - WEEK_MS ? 'lastWeek' : 'older'
}
