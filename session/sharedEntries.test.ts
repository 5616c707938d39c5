import { messageOf } from '@/session/errors';
import { guardEntries } from '@/session/sharedEntries';

const shown = { title: 'Air', notes: '' };

test.each<[what: string, stored: object, refusal: unknown]>([
  ['that stands as it was shown', {}, null],
  ['while a colleague has changed something else', { notes: 'Ring twice.' }, null],
  ['to what a colleague has entered too', { title: 'Soil' }, null],
  ['that his own unheard press has changed', { title: 'Tuesday' }, null],
  [
    'that a colleague has changed',
    { title: 'Water' },
    'The title has been changed meanwhile, to "Water". Your own entry is still here: save again to replace that one.',
  ],
])('an administrator changes a title %s', (_, stored, refusal) => {
  const entries = guardEntries<typeof shown>({ title: 'The title', notes: 'The notes' });
  function save(title: string, now: object = {}) {
    try {
      entries.check('a', { changed: { title }, shown, stored: { ...shown, ...now } });
      return null;
    } catch (error) {
      return messageOf(error, '');
    }
  }
  save('Tuesday');
  expect(save('Soil', stored)).toBe(refusal);
  // Once he has been told.
  expect(save('Soil', stored)).toBeNull();
  entries.noteStored('a');
  expect(save('Soil', { title: 'Tuesday' })).toContain('to "Tuesday"');
});
