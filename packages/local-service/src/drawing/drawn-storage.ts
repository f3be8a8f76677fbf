import type { MediaTools } from '../media/media-tools.ts'
import { writePeaks } from '../media/peaks.ts'
import type { Drawer, Drawing, Peaks } from '../storage/scene.ts'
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
  const drawObject: Drawer<Drawing | Peaks> = async (drawing, file) => {
    if (!('peaksOf' in drawing)) return draw(drawing, file)
    return writePeaks(await storage.readyFile(drawing.peaksOf), file, tools)
  }
  const storage = await openStorage(folder, { ...collaborators, drawObject })
  return storage
}
