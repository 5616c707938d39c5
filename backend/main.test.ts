/** Code shared with the app takes the time as a parameter, because importing `serverTimestamp` loads the client library. */
test('the backend starts without the client library', () => {
  const loaded: string[] = [];
  for (const name of ['firebase/app', 'firebase/firestore', 'react-native']) {
    jest.doMock(name, () => {
      loaded.push(name);
      return {};
    });
  }
  jest.isolateModules(() => {
    jest.requireActual('@/backend/server');
    jest.requireActual('@/backend/demo/demo');
  });
  expect(loaded).toEqual([]);
});
