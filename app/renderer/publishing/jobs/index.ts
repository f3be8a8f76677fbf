export { startDownload } from './download-job.ts'
export { ExportJobsProvider, useRunExportJob } from './export-jobs.tsx'
export { followPost, type PostOrder, type PostOutcome, runPost } from './post-job.ts'
