/**
 * Downloads media as a blob or as parsed JSON, and turns a non-OK status into an error, since
 * `fetch` itself resolves for one.
 */
export async function fetchMediaBlob(url: string, signal?: AbortSignal): Promise<Blob> {
  const answer = await fetch(url, { signal })
  if (!answer.ok) throw new Error(`Media request failed: ${answer.status}`)
  return answer.blob()
}

export async function fetchMediaJson(url: string, signal?: AbortSignal): Promise<unknown> {
  return JSON.parse(await (await fetchMediaBlob(url, signal)).text())
}
