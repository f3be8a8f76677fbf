import { readFile, rename, writeFile } from 'node:fs/promises'
import { join } from 'node:path'

export type Table<Row extends object> = {
  get: (id: string) => Row | undefined
  all: () => Row[]
  put: (id: string, row: Row) => Row
  /** Lays the changes over a row that exists. */
  change: (id: string, changes: Partial<Row>) => Row
  remove: (id: string) => void
}

export type RecordStore = {
  table: <Row extends object>(name: string) => Table<Row>
  /** Removes every row, of any table, that names this user as its owner. */
  removeRowsOf: (userId: string) => void
  /** Completes when everything changed so far is on disk. */
  flush: () => Promise<void>
}

type Tables = Map<string, Map<string, object>>

/** One record in memory, written as a whole after each change. */
export async function openRecordStore(folder: string): Promise<RecordStore> {
  const path = join(folder, 'record.json')
  const tables = await readTables(path)
  let isDirty = false
  let planned: NodeJS.Immediate | undefined
  let lastWrite = Promise.resolve()

  const write = async (): Promise<void> => {
    if (!isDirty) return
    isDirty = false
    try {
      await writeFile(`${path}.new`, textOf(tables), { mode: 0o600 })
      await rename(`${path}.new`, path)
    } catch (error) {
      isDirty = true
      throw error
    }
  }
  const flush = (): Promise<void> => {
    lastWrite = lastWrite.catch(() => undefined).then(write)
    return lastWrite
  }
  const save = (): void => {
    isDirty = true
    // Changes made in one go share one write.
    planned ??= setImmediate(() => {
      planned = undefined
      flush().catch((error) => console.error('The record was not saved:', error))
    })
  }

  return {
    flush,
    removeRowsOf: (userId) => {
      for (const rows of tables.values()) {
        for (const [id, row] of rows) {
          if ('userId' in row && row.userId === userId) rows.delete(id)
        }
      }
      save()
    },
    table: <Row extends object>(name: string): Table<Row> => {
      const rows = tables.get(name) ?? new Map<string, object>()
      tables.set(name, rows)
      return tableOver(rows as Map<string, Row>, save)
    },
  }
}

function tableOver<Row extends object>(rows: Map<string, Row>, save: () => void): Table<Row> {
  const put = (id: string, row: Row): Row => {
    rows.set(id, row)
    save()
    return row
  }
  return {
    get: (id) => rows.get(id),
    all: () => [...rows.values()],
    put,
    change: (id, changes) => {
      const row = rows.get(id)
      if (!row) throw new Error(`There is no row ${id} to change`)
      return put(id, { ...row, ...changes })
    },
    remove: (id) => {
      if (rows.delete(id)) save()
    },
  }
}

const textOf = (tables: Tables): string =>
  JSON.stringify([...tables].map(([name, rows]) => [name, [...rows]]))

async function readTables(path: string): Promise<Tables> {
  const text = await readFile(path, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return '[]'
    // Starting empty would end in writing over it.
    throw error
  })
  try {
    const saved = JSON.parse(text) as [string, [string, object][]][]
    return new Map(saved.map(([name, rows]) => [name, new Map(rows)]))
  } catch {
    await rename(path, `${path}.unreadable`)
    console.error(`The saved record could not be read; it was kept as ${path}.unreadable`)
    return new Map()
  }
}
