/** Files of this computer in projects that the service is to render. */
export { sendUsedFiles } from './send-used-files.ts'
