import type { MediaTools } from '../media/media-tools.ts'
import { writePeaks } from '../media/peaks.ts'
import { writeSubtitles } from '../media/subtitles.ts'
import type { Derived, Drawer, Drawing } from '../storage/scene.ts'
import { openStorage, type Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import { createDrawer } from './drawer.ts'

type Collaborators = { store: RecordStore; secret: string; now: () => number; tools: MediaTools }

/** A storage whose own content is drawn when it is first read. */
export async function openDrawnStorage(
  folder: string,
  { tools, ...collaborators }: Collaborators,
): Promise<Storage> {
  const draw = createDrawer(tools)
  const drawObject: Drawer<Drawing | Derived> = async (drawing, file) => {
    if ('peaksOf' in drawing) {
      return writePeaks(await storage.readyFile(drawing.peaksOf), file, tools)
    }
    if ('subtitlesOf' in drawing) {
      return writeSubtitles(await storage.readyFile(drawing.subtitlesOf), file)
    }
    return draw(drawing, file)
  }
  const storage = await openStorage(folder, { ...collaborators, drawObject })
  return storage
}
