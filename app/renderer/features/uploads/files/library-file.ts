import type { DesktopMediaFile } from '@kavrix/desktop-bridge'

/** A blob of gigabytes lies on disk; a buffer would have to fit into memory. */
export async function readLibraryFile(
  { url, mimeType }: Pick<DesktopMediaFile, 'url' | 'mimeType'>,
  name: string,
): Promise<File> {
  const answer = await fetch(url)
  if (!answer.ok) throw new Error(`The desktop library answered ${answer.status} for ${name}`)
  return new File([await answer.blob()], name, { type: mimeType })
}
