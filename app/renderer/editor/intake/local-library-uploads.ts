/*
 * Brings files into a project through the media library of the desktop app, which registers them
 * and answers with a content hash that the import refers to. Files from the page are registered
 * first, while files picked in the library's own dialog come registered already; both paths end in
 * the same import. Progress arrives as library events that carry a file name, and that name is
 * what ties them to an entry in the upload list.
 */
import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'

import { leaveToList, type UploadEntry, type UploadList } from './upload-list.ts'
import { type ImportMedia, type UploadKind, uploadKindOf } from './upload-rules.ts'

type LocalOptions = { library: DesktopMediaBridge; importMedia: ImportMedia; list: UploadList }

type LocalMedia = Pick<DesktopMediaFile, 'hash' | 'kind' | 'name'>

/** A file that was converted keeps the name that the person knows. */
const asPicked = ({ hash, kind, name, sourceName = name }: DesktopMediaFile): LocalMedia => ({
  hash,
  kind,
  name: sourceName,
})

const percentOf = (fraction: number): number => Math.round(fraction * 100)

export function createLocalLibraryUploads({ library, importMedia, list }: LocalOptions) {
  function finish(entry: UploadEntry, { hash, kind, name }: LocalMedia): Promise<string> {
    // Registering may finish after the entry was cancelled, so this is tested before anything is
    // imported.
    entry.abort.signal.throwIfAborted()
    list.update(entry, { status: 'processing', progress: 100 })
    const source = { type: 'local', contentHash: hash } as const
    return importMedia({ id: crypto.randomUUID(), kind, name, source })
  }

  async function register(entry: UploadEntry, file: File): Promise<DesktopMediaFile> {
    // Listening starts before the file is handed over, so that no early event is missed.
    const stopListening = library.onProcessing((event) => {
      if (event.stage !== 'registering' || event.name !== file.name) return
      const { mark } = event
      // The entry can be discarded in the library only once an event has brought a mark for it.
      if (mark) entry.discard = () => library.stopWaiting(mark)
      list.update(entry, { status: 'processing', progress: percentOf(event.fraction) })
    })
    // Recorders make their files in the page, where they have no path.
    const registering = entry.upload.isRecording
      ? library.saveRecording(file)
      : library.register([file]).then(([onDisk]) => onDisk)
    const registered = await registering.finally(stopListening)
    // The library can answer with an empty list, which counts as a failure and not as an empty
    // success.
    if (!registered) throw new Error(`${file.name} was not added to the local media library`)
    return registered
  }

  function start(file: File, recording?: Promise<File>): Promise<string> {
    const { name } = file
    const kind = uploadKindOf(file.type)
    const isRecording = recording !== undefined
    // Lives outside the tracked work so that the retry can see it. If registering failed it is
    // still undefined and the retry starts over; if only the import failed, the retry goes on from
    // the registered file.
    let registered: LocalMedia | undefined
    return list.track(
      { name, kind, status: 'uploading', progress: 0, isRecording },
      // A recording that the library has would be saved a second time.
      () => (registered ? adopt(registered, isRecording) : start(file, recording)),
      async (entry) => {
        // Only the hash is taken from the library; name and kind stay those of the given file.
        registered = { hash: (await register(entry, (await recording) ?? file)).hash, kind, name }
        return finish(entry, registered)
      },
    )
  }

  // Imports a file that the library already holds, so its retry is simply the same call again.
  function adopt(file: LocalMedia, isRecording = false): Promise<string> {
    return list.track(
      { name: file.name, kind: file.kind, status: 'processing', progress: 100, isRecording },
      () => adopt(file, isRecording),
      (entry) => finish(entry, file),
    )
  }

  /** Files that the library must convert first are listed from when it begins. */
  async function pick(kinds: readonly UploadKind[]): Promise<void> {
    const picking = library.pick(kinds).then((files) => files.map(asPicked))
    // Keyed by the name in the library's events. It must equal the name that `asPicked` gives,
    // which for a converted file is its source name.
    const converting = new Map<string, UploadEntry>()

    function listConversion(name: string, progress: number): void {
      let media: LocalMedia | undefined
      const bringIn = async (entry: UploadEntry): Promise<string> => {
        // From here on, events of this name update this entry, and the loop at the end of `pick`
        // does not adopt the file a second time.
        converting.set(name, entry)
        // A failed pick counts as no files here; the error itself reaches the caller through the
        // loop that awaits the same promise.
        const files = await picking.catch(() => [])
        media = files.find((file) => file.name === name)
        if (media) return finish(entry, media)
        // The person hears elsewhere which file the library could not take.
        list.remove(entry)
        entry.abort.abort()
        // Throws the reason of the abort, so the work ends like a cancelled one and not with a
        // failure of its own.
        throw entry.abort.signal.reason
      }
      const upload = { name, kind: 'video', status: 'processing', progress } as const
      // `media` is set whenever a retry can be asked for: without it the entry has left the list,
      // so only a failed import remains to be tried again.
      leaveToList(list.track(upload, () => adopt(media!), bringIn))
    }

    const stopListening = library.onProcessing((event) => {
      if (event.stage !== 'registering') return
      const progress = percentOf(event.fraction)
      const entry = converting.get(event.name)
      if (entry) list.update(entry, { progress })
      else if (!isUnderWay(event.name)) listConversion(event.name, progress)
    })
    for (const file of await picking.finally(stopListening)) {
      // Files that needed no conversion have no entry yet and are listed now.
      if (!converting.has(file.name)) leaveToList(adopt(file))
    }
  }

  /** Such as a dropped file, of which the library tells too. */
  const isUnderWay = (name: string): boolean =>
    list.getSnapshot().some((upload) => upload.name === name && upload.status !== 'failed')

  return { start, pick }
}
