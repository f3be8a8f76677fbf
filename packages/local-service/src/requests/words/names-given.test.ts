import { expect, test } from 'vitest'

import { namesGivenIn } from './names-given.ts'

test.each([
  ['rename the flamingo one to "Flamingo rescue" pls', ['the flamingo one=Flamingo rescue'], 'pls'],
  [
    'the first one needs a better title, call it The boy on the pier',
    ['the first one=The boy on the pier'],
    '',
  ],
  ['give the first one the title "Hello"', ['the first one=Hello'], ''],
  [
    'make the flamingo one start with "two lads" and call it Flamingo rescue',
    ['it=Flamingo rescue'],
    'make the flamingo one start with "two lads"',
  ],
  ['call it flamingo rescue and make it square', ['it=flamingo rescue'], 'make it square'],
  [
    '3 clips, call the first one Salt & butter and the second one The sea',
    ['the first one=Salt & butter', 'the second one=The sea'],
    '3 clips',
  ],
  ['can you call the dog one ‘Tess, again’?', ['the dog one=Tess, again'], ''],
  [
    "swap the second one for two others. oh and the last one: title should be 'Nine hours'",
    ['the last one=Nine hours'],
    'swap the second one for two others.',
  ],
  ["now the title: call the tomato clips 'Nine hours'", ['the tomato clips=Nine hours'], ''],
  ['call clip 5 and clip 8 Nine hours', ['clip 5 and clip 8=Nine hours'], ''],
  ['call 5 and 8 Nine hours', ['5 and 8=Nine hours'], ''],
  ['give the last two the title Nine hours, and drop 3', ['the last two=Nine hours'], 'drop 3'],
  ["change clip 5's title from 'Sea' to 'Waves'", ['clip 5=Waves'], ''],
  ['drop the first. title of the last one: Waves', ['the last one=Waves'], 'drop the first.'],
  ["i want 'Waves' as title for both sea clips", ['both sea clips=Waves'], ''],
  ["can the last one be called 'Waves'?", ['the last one=Waves'], ''],
  ['the long one needs a nicer title, something like "Waves"', ['the long one=Waves'], ''],
  ['make the dog one square and give it the title "Tess"', ['it=Tess'], 'make the dog one square'],
  [
    'call the first one salt and the second one pepper',
    ['the first one=salt', 'the second one=pepper'],
    '',
  ],
  [
    'call the first one salt and the second one a bit shorter',
    ['the first one=salt'],
    'the second one a bit shorter',
  ],
  ['call it The man and the sea, and drop the last', ['it=The man and the sea'], 'drop the last'],
  ['call it Salt and the roof can go', ['it=Salt'], 'the roof can go'],
  [
    'the titles should be "Salt" for the first and "Sea" for the second',
    ['the first=Salt', 'the second=Sea'],
    '',
  ],
  ['change the name of the dog one to Tess, and drop 3', ['the dog one=Tess'], 'drop 3'],
  ['change the name of clip 2 to three branches', ['clip 2=three branches'], ''],
  [
    'one about how they changed the name of the village to Newtown',
    [],
    'one about how they changed the name of the village to Newtown',
  ],
  ['call the dog one Tess, not the sea one! and 2 more', ['the dog one=Tess'], '2 more'],
  ['can i rename the dog one to "Tess"? and 2 more', ['the dog one=Tess'], '2 more'],
  [
    'can u do that one in wide too and change the title to canal life hacks',
    ['it=canal life hacks'],
    'can u do that one in wide too',
  ],
  [
    'the dog one that is already finished should be called How to dig',
    ['the dog one=How to dig'],
    '',
  ],
  ['1) drop 3. 2) Call clip 2 "Tess".', ['clip 2=Tess'], '1) drop 3. 2).'],
  ['and give the old man the title "Tess" please', ['the old man=Tess'], 'please'],
  ['clip 5 is called Tess pls. and put the sea last', ['clip 5=Tess'], 'pls. and put the sea last'],
  [
    'title of the dog one still the old one?? change it to Tess. and 2 more',
    ['the dog one=Tess'],
    '2 more',
  ],
  ['2 more, and the dog one, call that Tess. drop 3', ['the dog one=Tess'], '2 more. drop 3'],
  ['the dog one is now called "Tess", clip 2 "Sea"', ['the dog one=Tess', 'clip 2=Sea'], ''],
  [
    '3 clips with the titles "Salt", "Sea" and "Sun"',
    ['them=Salt', 'them=Sea', 'them=Sun'],
    '3 clips',
  ],
  ['titles: 1 Salt, 2 Sea', ['1=Salt', '2=Sea'], ''],
  [
    'can you title them for me? clip 1 = "Salt", clip 2 = "Sea"',
    ['clip 1=Salt', 'clip 2=Sea'],
    'can you title them for me?',
  ],
  [
    'one more about the sea, called "Salt". and drop 3',
    ['the new one=Salt'],
    'one more about the sea. and drop 3',
  ],
  ['headline for the last one: "Salt"', ['the last one=Salt'], ''],
  ['Wet feet is a better title for the sea one. drop 3', ['the sea one=Wet feet'], 'drop 3'],
  ['swap 1 and 2, and the last one gets the name "Salt"', ['the last one=Salt'], 'swap 1 and 2'],
  [
    'The old man’s clip still has no proper title: call it "Salt".',
    ['The old man’s clip=Salt'],
    '',
  ],
  ['the sea and the dog, that one called "Tess". wide', ['it=Tess'], 'the sea and the dog. wide'],
  [
    'can the first one go to the end and the title of the last one be "Salt"?',
    ['the last one=Salt'],
    'can the first one go to the end?',
  ],
  [
    'one video of both, title: "Salt", the dog first',
    ['the new one=Salt'],
    'one video of both, the dog first',
  ],
  ['make the last one wide with the title "Salt"', ['the last one=Salt'], 'make the last one wide'],
  ['name it "Salt" (the sea one)', ['the sea one=Salt'], ''],
  ['sea first. oh and the dog one is called Tess now', ['the dog one=Tess'], 'sea first.'],
  ['title of the first: "Salt". second: "Sea". drop 3', ['the first=Salt', 'second=Sea'], 'drop 3'],
  ['can we call the dog one "Tess" and have it in wide', ['the dog one=Tess'], 'have it in wide'],
  ['call it Salt and also please drop 3', ['it=Salt'], 'also please drop 3'],
  ['rename the last one. it should say "Salt". drop 3', ['the last one=Salt'], 'drop 3'],
  ['the title of the last one is too long, smth like Nine hours', ['the last one=Nine hours'], ''],
  ["drop 3. And Tove's clip may be called Tess", ["Tove's clip=Tess"], 'drop 3.'],
  ['the sea first. 3: Salt as title. drop 2', ['3=Salt'], 'the sea first.. drop 2'],
  [
    'she says the dog one needs the title Is this yours, sir? and she wants one more',
    ['the dog one=Is this yours, sir?'],
    'she wants one more',
  ],
  ['can you call the dog one Tess?', ['the dog one=Tess'], ''],
  ["could you put a title on the dog clip that says Mum's lamp?", ["the dog clip=Mum's lamp"], ''],
  ['rename 2 to Peas, 3 to Honk and swap them', ['2=Peas', '3=Honk'], 'swap them'],
  ['new title for the last one: What a night! and drop 2', ['the last one=What a night'], 'drop 2'],
  [
    'call the dog one A bad day and have it open the show',
    ['the dog one=A bad day'],
    'have it open the show',
  ],
])('“%s” gives %j, and says “%s” beside', (text, names, rest) => {
  const said = namesGivenIn(text)
  expect([said.given.map(({ clip, name }) => `${clip}=${name}`), said.rest]).toEqual([names, rest])
})

test.each([
  "let's call it a day",
  'the clip where they call it the iPad clause',
  'the one about the boy called Jamie',
  'the title should be bigger',
  'change the title to a bigger one',
  'change the title to yellow',
  "I don't like the title 'The sea' of the last one",
  'make the clip called "The sea" wide',
  'the woman should be called Anna, not Ana',
  "call the captain 'Tim'",
  'the one about the village that is called “Newtown”',
  'the dog is called Rex',
  "I don't need a title on the dog one",
  'one about how she got the title of champion',
  'the last one, called "The sea", wide please',
  'make the headline bigger',
  'the titles are nice, but the clips are too long, can they be shorter?',
  `${'i want me '.repeat(99)}a dog`,
  `drop the titles of the first clip${' and the second clip'.repeat(40)}`,
  `${'the goat clip about the ring one and '.repeat(99)}title Salt`,
])('“%s” gives no name', (text) => {
  expect(namesGivenIn(text)).toEqual({ given: [], unnamed: [], rest: text })
})

test.each(['rename the first clip', 'the title of the last one is dull, find another one'])(
  '“%s” wants another name',
  (text) => {
    expect(namesGivenIn(text)).toMatchObject({ given: [], unnamed: [{ name: '' }], rest: '' })
  },
)

test('only who knows the clips can tell whether “the tomato” is one', () => {
  const isClip = (words: string): boolean => words === 'the tomato'
  const { given } = namesGivenIn('call the tomato Nine hours', isClip)
  expect(given).toEqual([{ clip: 'the tomato', name: 'Nine hours' }])
  const said = namesGivenIn('titles: dress "Silk", robot "Tin"', (words) =>
    /dress|robot/.test(words),
  )
  expect(said.given.map(({ clip, name }) => `${clip}=${name}`)).toEqual(['dress=Silk', 'robot=Tin'])
})

test('what has a title, or is called something between quotation marks, is a clip, whichever that may be', () => {
  const isClip = (_words: string, isTitled?: boolean): boolean => isTitled === true
  const clipOf = (text: string) => namesGivenIn(text, isClip).given.map(({ clip }) => clip)
  expect(clipOf("title for the couple: 'Flat'")).toEqual(['the couple'])
  expect(clipOf("the couple's title should be 'Flat'")).toEqual(['the couple'])
  expect(clipOf("call the couple 'Flat'")).toEqual(['the couple'])
  expect(clipOf('call the one where it fell "Flat"')).toEqual(['the one where it fell'])
  expect(clipOf('call the couple Tim and Ann')).toEqual([])
})

test('names in a row are given in turn', () => {
  const { given } = namesGivenIn("call them 'Salt', 'Sea' and 'Sun'")
  expect(given.map(({ name, nth }) => [name, nth])).toEqual([
    ['Salt', 0],
    ['Sea', 1],
    ['Sun', 2],
  ])
})

test.each([
  ['call the last one something else', 'the last one', '', 'something else'],
  ['name it after the dog', 'it', '', 'after the dog'],
  [
    'the last one shorter. and please give the first one a better title, something with the bees',
    'the first one',
    'the last one shorter.',
    'a better title, something with the bees',
  ],
  [
    'the goat back as it was? and a catchier title for the seat one',
    'the seat one',
    'the goat back as it was?',
    'a catchier title',
  ],
  [
    "don't remove the first one! i only wanted a different title on it",
    'it',
    "don't remove the first one!",
    'a different title',
  ],
  ['the long one needs a nicer title, and one more', 'the long one', 'one more', 'a nicer title'],
  [
    'write a new title for the dog one, as this one is dull. and drop 2',
    'the dog one',
    'drop 2',
    'a new title',
  ],
  ['give them all shorter titles', 'them all', '', 'shorter titles'],
  [
    'The titles are all a bit long. Make the first two titles shorter, and the dog wide',
    'the first two',
    'the dog wide',
    'shorter',
  ],
  ['6 clips. titles: 3 words max', 'all of them', '6 clips.', '3 words max'],
  ["Title ideas for clip 1? It's too long for the thumbnail", 'clip 1', '', 'Title ideas'],
  [
    "the titles don't fit on the phone, can they be shorter? and drop 2",
    'all of them',
    'drop 2',
    'shorter',
  ],
  [
    'for the dog one i want another title, not so long',
    'the dog one',
    '',
    'another title, not so long',
  ],
  [
    'drop 2. the titles are dull, can you find better ones?',
    'all of them',
    'drop 2.',
    'find better ones',
  ],
  [
    'give the dog one its old title back. and drop 2',
    'the dog one',
    'drop 2',
    'its old title back',
  ],
  [
    'the dog one got the wrong name, give it back its old one please. and drop 2',
    'the dog one',
    'drop 2',
    'the wrong name',
  ],
  ['the old title was better', 'it', '', 'the old title'],
])('“%s” wants a name for %s, and gives none', (text, clip, rest, like) => {
  const unnamed = [{ clip, name: '', like }]
  expect(namesGivenIn(text)).toEqual({ given: [], unnamed, rest })
})
