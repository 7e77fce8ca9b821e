/*
 * Sets out the sales representative's customers as fixed data, built by two helpers that give the
 * same shape. siteCustomer reads a customer from places, which the trip plans name as well, so
 * both sides describe the same people and addresses; shop spells out a customer with no building
 * site. Missing details become null, an empty string or an empty list. Visits carry day counts
 * instead of dates, and nothing here sorts them, so they must be written latest first.
 */
import { type ShopKnown } from "@tarvo/domain/sales/visits/shop-facts";
import { places } from "./places";

/** A customer whom the sales representative looks after. */
export interface Shop {
  no: string;
  name: string;
  nameEn: string | null;
  mobile: string | null;
  district: string;
  districtEn: string;
  /**
   * Latitude comes first, and a pin is whole or null: siteCustomer gives null when either half is
   * missing.
   */
  pin: [lat: number, lng: number] | null;
  /** Who takes deliveries there, by the site's own contacts. */
  receivers: { name: string; nameEn: string; mobile: string }[];
  known: ShopKnown;
  /** Earlier visits, the latest first. */
  visits: PastVisit[];
}

export interface PastVisit {
  /**
   * With daysAgo 6 and a next step inDays 4, the step fell due two days ago; 3 and 3 make it due
   * today.
   */
  daysAgo: number;
  notes: string | null;
  /** What was agreed, and in how many days after the visit. */
  next?: { action: string; inDays: number };
}

/**
 * Site customers without facts of their own all point to this one object, so changing it in place
 * would change every one of them. shop copies it instead.
 */
const nothingKnown: ShopKnown = { sells: null, branches: null, rating: null };

/** A customer with a building site: the drivers know the way there, too. */
function siteCustomer(place: keyof typeof places, visits: PastVisit[], known = nothingKnown): Shop {
  const { customer, site, contacts } = places[place];
  const { district, districtEn } = site?.address ?? {};
  // The defaults cover a place without a site. The check below is against null, so a coordinate of
  // 0 still counts.
  const { lat = null, lng = null } = site ?? {};
  // Receivers leave out contacts with no mobile or with the customer's own number. One without an
  // English name gets its name in both fields.
  return {
    ...customer,
    district: district ?? "",
    districtEn: districtEn ?? "",
    pin: lat === null || lng === null ? null : [lat, lng],
    receivers: contacts.flatMap(({ name, nameEn, mobile }) =>
      mobile && mobile !== customer.mobile ? [{ name, nameEn: nameEn ?? name, mobile }] : [],
    ),
    known,
    visits,
  };
}

/**
 * Known facts override the empty ones singly: with only sells given, branches and rating stay
 * null.
 */
const shop = (
  [no, name, nameEn, mobile]: [string, string, string | null, string | null],
  [district, districtEn]: [string, string],
  pin: Shop["pin"],
  visits: PastVisit[],
  known: Partial<ShopKnown> = {},
): Shop => ({
  no,
  name,
  nameEn,
  mobile,
  district,
  districtEn,
  pin,
  receivers: [],
  known: { ...nothingKnown, ...known },
  visits,
});

export const shops: readonly Shop[] = [
  siteCustomer("malqa", [
    {
      daysAgo: 6,
      notes: "وصلوا إلى أعمال السباكة في الفيلات 3 إلى 6. يطلبون سعرًا واحدًا لكامل المواسير.",
      next: { action: "تسليم عرض مواسير UPVC للفيلات الأربع", inDays: 4 },
    },
    { daysAgo: 27, notes: "المهندس طارق يفضّل التوريد على دفعات، دفعة لكل فيلا." },
    { daysAgo: 48, notes: null },
  ]),
  siteCustomer("munsiyah", [
    {
      daysAgo: 3,
      notes: "الرف الأمامي فارغ من القواطع الكهربائية. اشتكى من تأخر آخر توصيلة يومًا.",
      next: { action: "إحضار كتالوج القواطع وتأكيد موعد التوصيل", inDays: 3 },
    },
    { daysAgo: 17, notes: "أخذ 12 خلاط مغسلة على سبيل التجربة." },
  ]),
  siteCustomer("aziziyah", [
    { daysAgo: 25, notes: "يشتري المواسير من المحل المجاور بفارق ريالين في المتر." },
  ]),
  siteCustomer("tuwaiq", [
    { daysAgo: 16, notes: "Wants exterior paint in 18-litre drums only. Pays on delivery." },
  ]),
  siteCustomer("hittin", []),
  siteCustomer("qurtubah", [{ daysAgo: 5, notes: "ميزانية الصيانة تُعتمد آخر الشهر، لا طلبات قبل ذلك." }]),
  shop(
    ["C-10377", "مركز الملقا للأدوات الصحية", "Malqa Sanitary Centre", "+966520003077"],
    ["الملقا", "Al Malqa"],
    [24.80911, 46.61872],
    [
      {
        daysAgo: 9,
        notes: "صاحب المحل مسافر، استقبلني البائع. المخزون من سخانات 50 لترًا قارب على النفاد.",
        next: { action: "الاتصال بأبي فيصل بعد عودته", inDays: 7 },
      },
    ],
    { sells: "plumbing", branches: 1, rating: 4 },
  ),
  shop(
    ["C-10391", "كهرباء الشمال", "North Electric", "+966520003091"],
    ["الملقا", "Al Malqa"],
    [24.79986, 46.60421],
    [],
    { sells: "electrical" },
  ),
  shop(
    ["C-10844", "مؤسسة بيت المفتاح", null, "0520008044"],
    ["المونسية", "Al Munsiyah"],
    [24.83515, 46.77904],
    [{ daysAgo: 33, notes: "طلب تمديد مهلة السداد إلى 45 يومًا، وأُحيل الطلب إلى مدير الفرع." }],
    { sells: "both", branches: 2, rating: 3 },
  ),
  shop(
    ["C-11063", "أدوات الجنوب المتحدة", "United South Tools", null],
    ["العزيزية", "Al Aziziyah"],
    [24.59127, 46.76318],
    [],
  ),
];
