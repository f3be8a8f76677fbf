import type { DebuggingSession } from './debugging-connection.ts'

type RemoteObject = { objectId?: string; subtype?: string }
type Property = { name: string; value?: RemoteObject }

/** The paths on disk of the files in the list that this expression gives in a page. */
export const pathsOfFiles = async (
  session: DebuggingSession,
  expression: string,
  options: { contextId?: number; userGesture?: boolean } = {},
): Promise<string[]> => {
  const { result } = await session.send<{ result: RemoteObject }>('Runtime.evaluate', {
    expression,
    awaitPromise: true,
    ...options,
  })
  if (!result.objectId) return []
  const { result: properties } = await session.send<{ result: Property[] }>(
    'Runtime.getProperties',
    { objectId: result.objectId, ownProperties: true },
  )
  const paths = await Promise.all(
    properties
      .filter(({ name }) => /^\d+$/.test(name))
      .map(async ({ value }) => {
        const { path } = await session.send<{ path: string }>('DOM.getFileInfo', {
          objectId: value?.objectId,
        })
        return path
      }),
  )
  return paths
}
