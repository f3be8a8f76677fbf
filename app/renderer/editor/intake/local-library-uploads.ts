import type { DesktopMediaBridge, DesktopMediaFile } from '@kavrix/desktop-bridge'

import { leaveToList, type UploadEntry, type UploadList } from './upload-list.ts'
import { type ImportMedia, type UploadKind, uploadKindOf } from './upload-rules.ts'

type LocalOptions = { library: DesktopMediaBridge; importMedia: ImportMedia; list: UploadList }

type LocalMedia = Pick<DesktopMediaFile, 'hash' | 'kind' | 'name'>

/** The recorders make their files in the page, where they have no path. */
const isRecording = ({ name }: File) => /^(voice-over|recording)-/.test(name)

export function createLocalLibraryUploads({ library, importMedia, list }: LocalOptions) {
  function finish(entry: UploadEntry, { hash, kind, name }: LocalMedia): Promise<string> {
    entry.abort.signal.throwIfAborted()
    list.update(entry, { status: 'processing', progress: 100 })
    const source = { type: 'local', contentHash: hash } as const
    return importMedia({ id: crypto.randomUUID(), kind, name, source })
  }

  async function register(entry: UploadEntry, file: File): Promise<DesktopMediaFile> {
    const stopListening = library.onProcessing(({ stage, name, fraction }) => {
      if (stage !== 'registering' || name !== file.name) return
      list.update(entry, { status: 'processing', progress: Math.round(fraction * 100) })
    })
    const registered = await library
      .register([file])
      .then(([onDisk]) => onDisk ?? (isRecording(file) ? library.saveRecording(file) : undefined))
      .finally(stopListening)
    if (!registered) throw new Error(`${file.name} was not added to the local media library`)
    return registered
  }

  function start(file: File): Promise<string> {
    const { name } = file
    const kind = uploadKindOf(file.type)
    let registered: LocalMedia | undefined
    return list.track(
      { name, kind, status: 'uploading', progress: 0 },
      // A recording that the library has would be saved a second time.
      () => (registered ? adopt(registered) : start(file)),
      async (entry) => {
        registered = { hash: (await register(entry, file)).hash, kind, name }
        return finish(entry, registered)
      },
    )
  }

  function adopt(file: LocalMedia): Promise<string> {
    return list.track(
      { name: file.name, kind: file.kind, status: 'processing', progress: 100 },
      () => adopt(file),
      (entry) => finish(entry, file),
    )
  }

  async function pick(kinds: readonly UploadKind[]): Promise<void> {
    for (const file of await library.pick(kinds)) leaveToList(adopt(file))
  }

  return { start, pick }
}
