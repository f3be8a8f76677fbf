export { PrompterSettingsPanel, type PrompterSize } from './prompter/index.ts'
export { ProposalStudioView } from './proposal-studio-view.tsx'
export type { StudioTool } from './tools/index.ts'
