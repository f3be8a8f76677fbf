/*
 * Turns the name of an edit look into its translation key and media addresses. The files of a look
 * sit in a folder named after its slug, so a new slug needs such a folder with the same four file
 * names.
 */
import { cdnUrlOf } from '../../foundation/configuration/index.ts'

const EDIT_LOOK_FOLDER = '/assistant/edit-styles/showcase-v2'

export const EDIT_LOOK_SLUGS = ['minimal', 'bold', 'info', 'elegant', 'fun', 'aesthetic'] as const

export type EditLook = ReturnType<typeof editLookOf>

/** An unknown name gives the first look. */
export function editLookOf(name?: string) {
  // demoMenuFor passes no name, so reordering the slugs also changes the picture in its menu.
  const slug = EDIT_LOOK_SLUGS.find((known) => known === name) ?? EDIT_LOOK_SLUGS[0]
  const urlOf = (file: string) => cdnUrlOf(`${EDIT_LOOK_FOLDER}/${slug}/${file}`)
  return {
    slug,
    nameKey: `workspace:demos.edit.styles.${slug}` as const,
    thumbnailUrl: urlOf('edit.jpg'),
    videoUrl: urlOf('edit.mp4'),
    takeVideoUrl: urlOf('take.mp4'),
    takeThumbnailUrl: urlOf('take.jpg'),
    takeDurationSeconds: slug === 'bold' ? 9 : 10,
    editOffsetMs: 0,
  }
}
