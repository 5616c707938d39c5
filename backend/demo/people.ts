/** Who can sign in after the first start. All of them share one password. */
export const DEMO_PEOPLE = {
  superAdmin: {
    uid: 'demo-adaeze',
    fullName: 'Adaeze Okafor',
    email: 'adaeze.okafor@tavrel.example',
    phoneNumber: '+234 800 555 0101',
    about: 'super administrator',
  },
  admin: {
    uid: 'demo-tunde',
    fullName: 'Tunde Bakare',
    email: 'tunde.bakare@tavrel.example',
    phoneNumber: '+234 800 555 0102',
    about: 'administrator with few permissions',
  },
  finance: {
    uid: 'demo-funke',
    fullName: 'Funke Adebayo',
    email: 'funke.adebayo@tavrel.example',
    phoneNumber: '+234 800 555 0108',
    about: 'administrator, template "Finance"',
  },
  readOnly: {
    uid: 'demo-dapo',
    fullName: 'Dapo Williams',
    email: 'dapo.williams@tavrel.example',
    phoneNumber: '+234 800 555 0109',
    about: 'administrator, template "Read Only"',
  },
  fieldStaff: {
    uid: 'demo-ngozi',
    fullName: 'Ngozi Eze',
    email: 'ngozi.eze@tavrel.example',
    phoneNumber: '+234 800 555 0103',
    about: 'staff, field sampling',
  },
  wasteStaff: {
    uid: 'demo-ibrahim',
    fullName: 'Ibrahim Musa',
    email: 'ibrahim.musa@tavrel.example',
    phoneNumber: '+234 800 555 0104',
    about: 'staff, waste audits',
  },
  founder: {
    uid: 'demo-emeka',
    fullName: 'Emeka Nwosu',
    email: 'emeka.nwosu@deltapalm.example',
    phoneNumber: '+234 800 555 0110',
    about: 'client with full access, Delta Palm Foods',
  },
  colleague: {
    uid: 'demo-chioma',
    fullName: 'Chioma Okeke',
    email: 'chioma.okeke@deltapalm.example',
    phoneNumber: '+234 800 555 0112',
    about: 'second client with full access, Delta Palm Foods',
  },
  restrictedMember: {
    uid: 'demo-bisi',
    fullName: 'Bisi Adeyemi',
    email: 'bisi.adeyemi@deltapalm.example',
    phoneNumber: '+234 800 555 0111',
    about: 'client with restricted access, Delta Palm Foods',
  },
  otherFounder: {
    uid: 'demo-halima',
    fullName: 'Halima Yusuf',
    email: 'halima.yusuf@lagoonsteel.example',
    phoneNumber: '+234 800 555 0120',
    about: 'client with full access, Lagoon Steel Works',
  },
} as const;

export type DemoPerson = keyof typeof DEMO_PEOPLE;
