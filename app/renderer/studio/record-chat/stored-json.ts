/** A value in the browser's storage; one that cannot be read or written counts as none. */
function storedJson(storage: () => Storage, key: string) {
  function attempt<Result>(use: (storage: Storage) => Result): Result | undefined {
    try {
      return use(storage())
    } catch {
      return undefined
    }
  }
  return {
    read: (): unknown => attempt((store) => JSON.parse(store.getItem(key) ?? 'null')),
    write: (value: unknown) => attempt((store) => store.setItem(key, JSON.stringify(value))),
    clear: () => attempt((store) => store.removeItem(key)),
  }
}

export const storedRecordChat = storedJson(() => sessionStorage, 'record-chat')

export const storedNiche = storedJson(() => localStorage, 'proposal.niche')

export const clearSavedRecordChat = storedRecordChat.clear
