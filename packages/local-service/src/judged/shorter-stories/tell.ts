import { sharesIn } from './judge.ts'

/** `npx node packages/local-service/src/judged/shorter-stories/tell.ts` tells how well stories get shorter. */
const percent = (share: number): string => `${Math.round(share * 100)} %`

// Whoever changes how stories get shorter looks into the stories of the first file only.
for (const file of ['judged.txt', 'aside.txt']) {
  const { kept, lacking, pointed } = sharesIn(file)
  console.log(
    `${file}: ${percent(kept)} of what is needed is there, ${percent(lacking)} lacks what it speaks of, ${percent(pointed)} come to their point`,
  )
}
