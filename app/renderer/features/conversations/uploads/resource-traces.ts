/*
 * Keeps a list of upload titles and marks for each conversation, so that the files can be found
 * again. `keep` enters the items with an empty mark at once and fills the marks in when the
 * desktop app has answered, while `forget` drops one entry by its id. Each change sets a new list
 * for the conversation in the one store.
 */
import type { DesktopApp } from '../../../foundation/desktop-app/index.ts'
import { createUnsentParts } from '../../attachments/index.ts'
import type { UploadItem } from '../../uploads/index.ts'

/** What leads back to the file of a resource until its conversation has it. */
export type ResourceTrace = {
  title: string
  /** Empty for a file that cannot be found again. */
  mark: string
}

/** By conversation and upload. */
export function createResourceTraces(desktopApp: DesktopApp) {
  const traces = createUnsentParts<readonly (ResourceTrace & { id: string })[]>([])

  const add = (conversationId: string, added: readonly (ResourceTrace & { id: string })[]) =>
    traces.set(conversationId, [...traces.of(conversationId), ...added])

  const forget = (conversationId: string, id: string) =>
    traces.set(
      conversationId,
      traces.of(conversationId).filter((trace) => trace.id !== id),
    )

  return {
    subscribe: traces.subscribe,
    all: traces.all,
    add,
    forget,
    async keep(conversationId: string, items: readonly UploadItem[]): Promise<void> {
      if (!desktopApp.isDesktopApp) return
      add(
        conversationId,
        items.map(({ id, file }) => ({ id, title: file.name, mark: '' })),
      )
      // A failed call counts as no marks, so the entries stay with their empty mark.
      const marks = await desktopApp.media.mark(items.map(({ file }) => file)).catch(() => [])
      const markOf = new Map(items.map(({ id }, index) => [id, marks[index]]))
      // The list is read anew after the wait, so a trace forgotten meanwhile does not come back.
      traces.set(
        conversationId,
        traces
          .of(conversationId)
          .map((trace) => ({ ...trace, mark: markOf.get(trace.id) ?? trace.mark })),
      )
    },
  }
}
