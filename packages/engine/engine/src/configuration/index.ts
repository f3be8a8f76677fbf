export {
  configureEngine,
  engineConfiguration,
  setStaticAssetsBase,
  staticAssetUrl,
} from './engine-configuration.ts'
export { configureTrace } from '../trace/index.ts'
