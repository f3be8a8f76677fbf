const attempt = <Result>(use: () => Result): Result | undefined => {
  try {
    return use()
  } catch {
    return undefined
  }
}

const pageStorage = () => localStorage

/** A text in the browser's storage, which may be full, or refused altogether. */
export function storedText(key: string, storage: () => Storage = pageStorage) {
  return {
    /** Null where nothing is stored, undefined where the storage can't be read. */
    read: () => attempt(() => storage().getItem(key)),
    /** False where the storage takes nothing: the value then lasts as long as the page. */
    write: (text: string): boolean =>
      attempt(() => {
        storage().setItem(key, text)
        return true
      }) ?? false,
    clear: () => attempt(() => storage().removeItem(key)),
  }
}

/** Any value as JSON. What can't be read counts as none. */
export function storedJson(key: string, storage?: () => Storage) {
  const text = storedText(key, storage)
  return {
    read: (): unknown => attempt(() => JSON.parse(text.read() ?? 'null')),
    write: (value: unknown) => text.write(JSON.stringify(value)),
    clear: text.clear,
  }
}

/** A record as JSON. Whatever else is stored counts as an empty one. */
export function storedRecord(key: string, storage?: () => Storage) {
  const json = storedJson(key, storage)
  return {
    read(): Readonly<Record<string, unknown>> {
      const value = json.read()
      return value instanceof Object && !Array.isArray(value) ? { ...value } : {}
    },
    write: (record: object) => json.write(record),
  }
}
