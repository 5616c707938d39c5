import { measure } from '@/scripts/bench/measure';
import { TestXMLHttpRequest } from '@/tests/xmlHttpRequest';

// The client library's build for phones, which talks through XMLHttpRequest.
Object.assign(globalThis, { XMLHttpRequest: TestXMLHttpRequest });
process.send?.(await measure(Number(process.argv[2])));
process.exit();
