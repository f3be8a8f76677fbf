import { attachmentFileName, type ReadyAttachment } from '../local-attachment.ts'

class LocalAttachmentNotPreparedError extends Error {
  override readonly name = 'LocalAttachmentNotPreparedError'
  readonly code = 'not-prepared'
}

class LocalAttachmentReadError extends Error {
  override readonly name = 'LocalAttachmentReadError'
  readonly code = 'read-failed'
}

export async function readPreparedAttachment(attachment: ReadyAttachment): Promise<File> {
  const { media, uploadCopy } = attachment.status
  if (uploadCopy.kind !== 'prepared') {
    throw new LocalAttachmentNotPreparedError(
      `${media.name} cannot be uploaded while its upload copy is ${uploadCopy.kind}`,
    )
  }
  const answer = await fetch(uploadCopy.bytes.url)
  if (!answer.ok) {
    throw new LocalAttachmentReadError(
      `The desktop library answered ${answer.status} when reading ${media.name}`,
    )
  }
  // A blob of gigabytes lies on disk; a buffer would have to fit into memory.
  const body = await answer.blob()
  return new File([body], attachmentFileName(attachment), {
    type: uploadCopy.bytes.mimeType || body.type,
  })
}

/** Reads them all at once. Of several failures it throws that of the first attachment. */
export async function readAttachmentsForUpload(
  attachments: readonly ReadyAttachment[],
): Promise<File[]> {
  const reads = await Promise.allSettled(attachments.map(readPreparedAttachment))
  return reads.map((read) => {
    if (read.status === 'rejected') throw read.reason
    return read.value
  })
}
