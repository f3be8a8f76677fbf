/**
 * Takes dropped files together with handles through which they can be read again later, and turns
 * such a handle back into a file. The handle is an extra that not each browser gives, so a file
 * without one is still passed on, with null in its place.
 */
export type FileWithHandle = { file: File; handle: FileSystemFileHandle | null }

type PermissionQuestion = (descriptor: { mode: 'read' }) => Promise<PermissionState>
type GuardedHandle = FileSystemFileHandle & {
  queryPermission?: PermissionQuestion
  requestPermission?: PermissionQuestion
}
type DroppedItem = DataTransferItem & {
  getAsFileSystemHandle?: () => Promise<FileSystemHandle | null>
}

const READING = { mode: 'read' } as const

/** Null when there is no handle, or when the person refuses to let it be read. */
export async function fileFromHandle(
  handle: GuardedHandle | null | undefined,
): Promise<File | null> {
  if (!handle) return null
  // Where permission cannot be queried, it counts as granted. The person is asked only if the
  // query answers something other than 'granted'.
  const isGranted =
    ((await handle.queryPermission?.(READING)) ?? 'granted') === 'granted' ||
    (await handle.requestPermission?.(READING)) === 'granted'
  return isGranted ? handle.getFile() : null
}

/** Call it inside the drop event: afterwards the items are empty. */
export function filesFromDataTransfer({ items }: DataTransfer): Promise<FileWithHandle[]> {
  // The file and the handle of each item are requested before anything is awaited, while the drop
  // event still lends out its data.
  const dropped = [...items].flatMap((item: DroppedItem) => {
    const file = item.kind === 'file' ? item.getAsFile() : null
    return file ? [handleOf(item).then((handle) => ({ file, handle }))] : []
  })
  return Promise.all(dropped)
}

async function handleOf(item: DroppedItem): Promise<FileSystemFileHandle | null> {
  // A missing method or a failed request costs the handle, not the file.
  const handle = await item.getAsFileSystemHandle?.().catch(() => null)
  return handle?.kind === 'file' ? (handle as FileSystemFileHandle) : null
}
