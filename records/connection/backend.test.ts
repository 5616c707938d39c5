import * as app from 'firebase/app';
import * as authentication from 'firebase/auth';
import * as firestore from 'firebase/firestore';
import * as functions from 'firebase/functions';
import * as storage from 'firebase/storage';
import * as backend from '@/records/connection/backend';

test('loaded again, as after an edit, it hands out the same app and handles', () => {
  jest.isolateModules(() => {
    jest.doMock('firebase/app', () => app);
    jest.doMock('firebase/auth', () => authentication);
    jest.doMock('firebase/firestore', () => firestore);
    jest.doMock('firebase/functions', () => functions);
    jest.doMock('firebase/storage', () => storage);
    const again = jest.requireActual<typeof backend>('@/records/connection/backend');
    expect(again).not.toBe(backend);
    const handles = Object.values(backend);
    expect(Object.values(again).map((handle) => handles.indexOf(handle))).toEqual([0, 1, 2, 3, 4]);
  });
});
