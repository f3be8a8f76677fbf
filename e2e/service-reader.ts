/*
 * Lets tests read and change what the service holds, with the authority of the signed-in page.
 * `readerOf` reloads the page, takes the address and authorization from one of its requests and
 * returns a function that sends further requests from inside the page. The authorization is copied
 * once, so a reader is of use only while that token is accepted. `reviseProject` builds on such a
 * reader.
 */
import type { EditorDocument } from '@kavrix/editor-document'
import type { NewRevision, Project } from '@kavrix/service-records'
import type { Page } from 'playwright-core'

type Change = { method: string; body: object }

/** Asks the service as the signed-in page does. */
export async function readerOf(page: Page) {
  // Listens before the reload, so that the request cannot slip by.
  const asked = page.waitForRequest((request) => /\/api\/collections/.test(request.url()))
  await page.reload()
  const request = await asked
  const api = request.url().replace(/collections.*/, '')
  const headers = {
    authorization: request.headers().authorization!,
    'content-type': 'application/json',
  }
  return <Answer>(path: string, change?: Change): Promise<Answer> =>
    page.evaluate(
      async ({ url, ...options }) => (await fetch(url, options)).json() as Promise<Answer>,
      path.startsWith('http')
        ? { url: path }
        : { url: api + path, headers, method: change?.method, body: JSON.stringify(change?.body) },
    )
}

export type ServiceReader = Awaited<ReturnType<typeof readerOf>>

/** Saves a new revision of a project, with these fields of its document replaced. */
export async function reviseProject(
  page: Page,
  read: ServiceReader,
  project: Project,
  change: (document: EditorDocument) => Partial<EditorDocument>,
): Promise<void> {
  // A full address is fetched without the copied headers, so the authorization goes only to the
  // service's own paths.
  const document = await read<EditorDocument>(project.document.url)
  const revisions = `projects/${project.projectId}/revisions`
  // The order is fixed: this answer names the revision and where to upload it, and the commit
  // follows once the document is there.
  const { revision, upload } = await read<NewRevision>(revisions, {
    method: 'POST',
    body: { baseRevision: project.headRevision },
  })
  // Does not go through `read`, which would add the service's authorization and parse the answer
  // as JSON.
  await page.evaluate(async ({ url, ...options }) => void (await fetch(url, options)), {
    url: upload.url,
    method: upload.method,
    headers: { 'content-type': 'application/json', ...upload.headers },
    body: JSON.stringify({ ...document, ...change(document) }),
  })
  await read(`${revisions}/${revision}/commit`, { method: 'POST', body: { kind: 'CHECKPOINT' } })
}
