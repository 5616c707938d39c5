import './blobs';
import './datePicker';
import './requests';
import './expoFetch';

// Tests run the code that requests and files go through on phones, above stand-ins of what is native. So they fail with what
// that code can't do.

const { default: XMLHttpRequest } = jest.requireActual<{ default: unknown }>(
  'react-native/Libraries/Network/XMLHttpRequest',
);
const { default: Blob } = jest.requireActual<{ default: unknown }>('react-native/Libraries/Blob/Blob');
// Reading `fetch` loads it. Jest would do that when a test file has ended, and nothing can be loaded then.
Object.assign(globalThis, { XMLHttpRequest, Blob, fetch: globalThis.fetch });
