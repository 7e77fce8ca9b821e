import { type SiteAddress } from "@tarvo/domain/delivery/site-address";
import { type StopContact, type StopSite } from "@tarvo/domain/delivery/trips";

/** A customer's place. No operator has numbers that begin with 052, and the firms are made up. */
export interface Place {
  customer: { no: string; name: string; nameEn: string; mobile: string | null };
  site: Omit<StopSite, "id"> | null;
  contacts: Omit<StopContact, "id">[];
}

const address = (
  [district, districtEn]: [string, string],
  street: string,
  postalCode: string,
  shortAddress: string,
): SiteAddress => ({
  country: "المملكة العربية السعودية",
  city: "الرياض",
  district,
  districtEn,
  street,
  buildingNo: shortAddress.slice(4),
  additionalNo: String(9999 - Number(shortAddress.slice(4))).padStart(4, "0"),
  postalCode,
  shortAddress,
});

const site = (
  [label, nameEn]: [string, string],
  siteAddress: SiteAddress,
  pin: [lat: number, lng: number] | null,
  more: Partial<StopSite> = {},
): Omit<StopSite, "id"> => ({
  label,
  nameEn,
  projectName: null,
  address: siteAddress,
  addressText: null,
  lat: pin?.[0] ?? null,
  lng: pin?.[1] ?? null,
  accessNotes: null,
  curbNotes: null,
  ...more,
});

const contact = (
  [name, nameEn]: [string, string],
  role: StopContact["role"],
  mobile: string | null,
  canSign = true,
): Omit<StopContact, "id"> => ({ name, nameEn, role, mobile, canSign });

export const places = {
  malqa: {
    customer: {
      no: "C-10118",
      name: "شركة أفق الواحة للمقاولات",
      nameEn: "Oasis Horizon Contracting",
      mobile: "+966520001018",
    },
    site: site(
      ["فيلا 7", "Villa 7"],
      address(["الملقا", "Al Malqa"], "وادي هجر", "13524", "RMLA4127"),
      [24.80512, 46.61034],
      {
        projectName: "فلل الملقا",
        projectNameEn: "Malqa Villas",
        accessNotes: "الدخول من البوابة الشمالية، الشارع الجنوبي مغلق بسبب الحفريات",
      },
    ),
    contacts: [
      contact(["م. طارق الغامدي", "Eng. Tariq Alghamdi"], "site_engineer", "+966520001019"),
      contact(["رفيق الإسلام", "Rafiqul Islam"], "guard", "+966520001020", false),
    ],
  },
  narjis: {
    customer: {
      no: "C-10233",
      name: "مؤسسة روابي البناء",
      nameEn: "Rawabi Building Est.",
      mobile: "+966520002033",
    },
    site: site(
      ["عمارة النرجس", "Narjis apartments"],
      address(["النرجس", "An Narjis"], "عثمان بن عفان", "13323", "RNRA2986"),
      [24.87136, 46.67518],
      { curbNotes: "التنزيل على الرصيف فقط، لا يُسمح بدخول الشاحنات إلى القبو" },
    ),
    contacts: [contact(["ساجد علي", "Sajid Ali"], "storekeeper", "+966520002034")],
  },
  yasmin: {
    customer: {
      no: "C-20417",
      name: "عبدالرحمن السبيعي",
      nameEn: "Abdulrahman Alsubaie",
      mobile: "+966520004017",
    },
    site: site(
      ["المنزل", "Home"],
      address(["الياسمين", "Al Yasmin"], "أنس بن مالك", "13326", "RYSA7340"),
      [24.82547, 46.64491],
    ),
    contacts: [contact(["عبدالرحمن السبيعي", "Abdulrahman Alsubaie"], "customer", "+966520004017")],
  },
  arid: {
    customer: {
      no: "C-10502",
      name: "شركة خطوط العمران",
      nameEn: "Omran Lines Co.",
      mobile: "+966520005002",
    },
    site: site(
      ["أرض العارض، قطعة 2214", "Arid plot 2214"],
      { ...address(["العارض", "Al Arid"], "", "13338", "RARA0000"), street: null, shortAddress: null },
      null,
      { addressText: "خلف محطة الوقود الجديدة، آخر الشارع الترابي، لوحة زرقاء باسم المقاول" },
    ),
    contacts: [contact(["م. ريان العنزي", "Eng. Rayan Alanazi"], "site_engineer", "+966520005003")],
  },
  hittin: {
    customer: {
      no: "C-10640",
      name: "دار الرخام للتشطيبات",
      nameEn: "Dar Alrukham Finishing",
      mobile: "+966520006040",
    },
    site: site(
      ["قصر حطين", "Hittin residence"],
      address(["حطين", "Hittin"], "الأمير محمد بن سعد", "13512", "RHTA5518"),
      [24.76402, 46.60187],
      { accessNotes: "يُمنع دخول الشاحنات من السابعة حتى التاسعة صباحًا" },
    ),
    contacts: [
      contact(["وليد حمدان", "Waleed Hamdan"], "receiver", "+966520006041"),
      contact(["أنور حسين", "Anwar Hussain"], "guard", null, false),
    ],
  },
  qurtubah: {
    customer: {
      no: "C-10719",
      name: "مدارس واحة العلم",
      nameEn: "Oasis of Learning Schools",
      mobile: "+966520007019",
    },
    site: site(
      ["مبنى الصيانة", "Maintenance building"],
      address(["قرطبة", "Qurtubah"], "الصحابة", "13248", "RQRA3061"),
      [24.81309, 46.74226],
      { accessNotes: "الاستلام قبل الحادية عشرة صباحًا فقط" },
    ),
    contacts: [contact(["حسن المالكي", "Hassan Almalki"], "storekeeper", "+966520007020")],
  },
  munsiyah: {
    customer: {
      no: "C-10822",
      name: "محلات ركن العدة",
      nameEn: "Tool Corner Stores",
      mobile: "+966520008022",
    },
    site: site(
      ["فرع المونسية", "Munsiyah shop"],
      address(["المونسية", "Al Munsiyah"], "الأمير بندر", "13253", "RMNA6672"),
      [24.84023, 46.77198],
      { curbNotes: "الوقوف أمام المحل عشر دقائق فقط" },
    ),
    contacts: [contact(["نور محمد", "Noor Mohammed"], "receiver", "+966520008023")],
  },
  rimal: {
    customer: {
      no: "C-10935",
      name: "شركة سواعد الشرق للإنشاءات",
      nameEn: "Eastern Arms Construction",
      mobile: "+966520009035",
    },
    site: site(
      ["برج ب", "Tower B"],
      address(["الرمال", "Ar Rimal"], "الدمام", "13256", "RRMA1809"),
      [24.87894, 46.82041],
      {
        projectName: "مجمع الرمال السكني",
        projectNameEn: "Rimal Residential Compound",
        accessNotes: "Gate 3. Helmet and vest needed; the guard wants the invoice number.",
      },
    ),
    contacts: [
      contact(["م. كريم فتحي", "Eng. Karim Fathi"], "site_engineer", "+966520009036"),
      contact(["شفيق الرحمن", "Shafiqur Rahman"], "storekeeper", "+966520009037"),
    ],
  },
  aziziyah: {
    customer: {
      no: "C-11046",
      name: "ورشة النجم للسباكة",
      nameEn: "Star Plumbing Workshop",
      mobile: "+966520010046",
    },
    site: site(
      ["الورشة", "Workshop"],
      address(["العزيزية", "Al Aziziyah"], "البطحاء", "14513", "RAZA8255"),
      null,
    ),
    contacts: [],
  },
  shifa: {
    customer: {
      no: "C-11158",
      name: "مؤسسة عمار للترميم",
      nameEn: "Ammar Restoration Est.",
      mobile: "+966520011058",
    },
    site: site(
      ["مسجد الحي", "Neighbourhood mosque"],
      address(["الشفا", "Ash Shifa"], "ديراب", "14711", "RSHA4490"),
      [24.55617, 46.70042],
      { accessNotes: "لا تنزيل أثناء أوقات الصلاة" },
    ),
    contacts: [contact(["عبدالكريم خان", "Abdulkarim Khan"], "guard", "+966520011059")],
  },
  laban: {
    customer: {
      no: "C-20561",
      name: "نورة العمري",
      nameEn: "Norah Alamri",
      mobile: "+966520005061",
    },
    site: site(
      ["فيلا تحت الإنشاء", "Villa under construction"],
      address(["ظهرة لبن", "Dhahrat Laban"], "الشفا العام", "13784", "RLBA2717"),
      [24.63018, 46.55034],
    ),
    contacts: [contact(["بلال أحمد", "Bilal Ahmed"], "guard", "+966520005062", false)],
  },
  tuwaiq: {
    customer: {
      no: "C-11270",
      name: "ألوان الدار للدهانات",
      nameEn: "Home Colours Painting",
      mobile: "+966520012070",
    },
    site: site(
      ["المستودع", "Store"],
      address(["طويق", "Tuwaiq"], "الأمير سطام", "14924", "RTWA3388"),
      [24.58491, 46.55103],
    ),
    contacts: [contact(["سمير داود", "Sameer Dawood"], "storekeeper", "+966520012071")],
  },
  /** A customer who has only told the way by telephone. */
  unknownSite: {
    customer: { no: "C-20688", name: "تركي الرشيدي", nameEn: "Turki Alrashidi", mobile: "+966520006088" },
    site: null,
    contacts: [],
  },
} satisfies Record<string, Place>;

export type PlaceName = keyof typeof places;
