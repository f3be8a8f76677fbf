export { startDownload } from './download-job.ts'
export { ExportJobsProvider, useRunExportJob } from './export-jobs.tsx'
export { type PostOrder, runPost, showLateOutcome } from './post-job.ts'
