/*
 * Flattens the sidebar's sections into one list of rows, so that headings, folders and projects
 * can be placed by a single index. Each section gives its heading first and then its contents, in
 * the order received. A folder's projects follow it only while it is open, and carry its id; those
 * of a projects section carry null.
 */
import type { Collection, FolderView } from '../library/index.ts'
import type { DateGroup, SidebarSection } from './sidebar-sections.ts'

/** One line of the tree. Lines have fixed heights, so that only those in view need to exist. */
export type TreeRow =
  | { kind: 'heading'; key: string; group: DateGroup | 'folders' }
  | { kind: 'folder'; key: string; folder: FolderView; count: number }
  | { kind: 'project'; key: string; project: Collection; folderId: string | null }

/** In pixels, with the gap below. */
export const TREE_ROW_HEIGHTS = { heading: 36, folder: 33, project: 33 } as const

export function treeRowsOf(sections: readonly SidebarSection[]): TreeRow[] {
  return sections.flatMap((section): TreeRow[] => {
    if (section.kind === 'projects') {
      return [headingOf(section.group), ...projectRowsOf(section.projects, null)]
    }
    // The count comes with the section and not from the rows made here: a closed folder with a
    // count of 5 adds one row and still says 5.
    const folders = section.folders.flatMap(({ folder, projects, count }): TreeRow[] => [
      { kind: 'folder', key: folder.id, folder, count },
      ...(folder.isOpen ? projectRowsOf(projects, folder.id) : []),
    ])
    return [headingOf('folders'), ...folders]
  })
}

function headingOf(group: DateGroup | 'folders'): TreeRow {
  return { kind: 'heading', key: `heading:${group}`, group }
}

function projectRowsOf(projects: readonly Collection[], folderId: string | null): TreeRow[] {
  return projects.map((project) => ({ kind: 'project', key: project.id, project, folderId }))
}
