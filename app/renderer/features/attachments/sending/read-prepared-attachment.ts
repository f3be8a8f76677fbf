/*
 * Turns ready attachments into files for upload, read from the bytes of their prepared copies and
 * returned in the order of the attachments.
 */
import { readLibraryFile } from '../../uploads/index.ts'
import { attachmentFileName, type ReadyAttachment } from '../local-attachment.ts'

async function readPreparedAttachment(attachment: ReadyAttachment): Promise<File> {
  const { media, uploadCopy } = attachment.status
  if (uploadCopy.kind !== 'prepared') {
    throw new Error(`${media.name} cannot be uploaded while its upload copy is ${uploadCopy.kind}`)
  }
  return readLibraryFile({ ...uploadCopy.bytes, name: media.name }, attachmentFileName(attachment))
}

/** Reads them all at once. Of several failures it throws that of the first attachment. */
export async function readAttachmentsForUpload(
  attachments: readonly ReadyAttachment[],
): Promise<File[]> {
  // Waits until each read has ended: with Promise.all, a later attachment that fails sooner would
  // decide which error is thrown.
  const reads = await Promise.allSettled(attachments.map(readPreparedAttachment))
  return reads.map((read) => {
    if (read.status === 'rejected') throw read.reason
    return read.value
  })
}
