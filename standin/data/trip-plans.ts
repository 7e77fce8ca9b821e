import { type StopFailureReason, type StopSize } from "@tarvo/domain/delivery/vocabulary";
import { type PlaceName } from "./places";

export interface StopPlan {
  place: PlaceName;
  /** Dispatch's note: what to hand over, and what to mind. */
  note: string;
  /** The invoice's number where it isn't one of the usual form. */
  invoice?: string;
  size?: StopSize;
  /** How many days before the trip the goods were promised. */
  daysLate?: number;
  /** The goods stayed on the truck after an earlier try. */
  keptOnTruck?: true;
  /** How a past stop ended; without it, it was delivered. */
  failed?: StopFailureReason;
  partial?: true;
}

export interface TripPlan {
  driver: string;
  /** Left out while dispatch has not assigned a truck. */
  truck?: "TRK-01" | "TRK-02";
  /** Riyadh time of day. */
  departs: string;
  /** The loader confirms the loading sheet before the driver may leave. */
  gated?: true;
  notes?: string;
  stops: StopPlan[];
}

const [salem, imran, trial] = ["E1001", "E1002", "E1003"];

export const yesterdaysTrips: TripPlan[] = [
  {
    driver: salem,
    truck: "TRK-01",
    departs: "07:00",
    stops: [
      { place: "rimal", note: "3 طن حديد تسليح 16 ملم", size: 2 },
      { place: "munsiyah", note: "40 كيس أسمنت بورتلاندي", size: 0.5, partial: true },
      { place: "laban", note: "25 كيس غراء بلاط، 12 كرتون بلاط 60×60", size: 0.5, failed: "site_closed" },
    ],
  },
  {
    driver: imran,
    truck: "TRK-02",
    departs: "08:30",
    stops: [
      { place: "tuwaiq", note: "30 drums of exterior paint, white", size: 0.5 },
      { place: "shifa", note: "200 بلك أسمنتي 20 سم" },
    ],
  },
  {
    driver: trial,
    departs: "14:00",
    stops: [{ place: "yasmin", note: "8 علب دهان داخلي", size: 0.5 }],
  },
];

/** Add trips at the end: a trip's id depends on its place here, and the phone recorded for the update test names it. */
export const todaysTrips: TripPlan[] = [
  {
    driver: salem,
    truck: "TRK-01",
    departs: "08:00",
    gated: true,
    notes: "ابدأ بالمدارس، الاستلام عندهم قبل الحادية عشرة",
    stops: [
      {
        place: "qurtubah",
        note: "20 كيس أسمنت أبيض، 6 علب دهان إيبوكسي",
        invoice: "INV/R2/25/052291",
        size: 0.5,
      },
      { place: "malqa", note: "1.5 طن حديد تسليح 12 ملم، 60 كيس أسمنت مقاوم", size: 1 },
      {
        place: "laban",
        note: "25 كيس غراء بلاط، 12 كرتون بلاط 60×60. اتصل بالحارس قبل الوصول",
        size: 0.5,
        daysLate: 1,
        keptOnTruck: true,
      },
      { place: "arid", note: "400 بلك معزول 20 سم. الموقع بلا خريطة، اتصل بالمهندس", size: 1 },
    ],
  },
  {
    driver: salem,
    truck: "TRK-01",
    departs: "14:30",
    gated: true,
    stops: [
      { place: "hittin", note: "48 كرتون بورسلان 120×60، قابل للكسر" },
      { place: "yasmin", note: "10 أنابيب PVC 4 بوصة، 30 كوع", size: 0.5 },
    ],
  },
  {
    driver: imran,
    truck: "TRK-02",
    departs: "07:30",
    notes: "Fill up at the branch before you leave.",
    stops: [
      { place: "narjis", note: "40 bags of cement. Curb only, the store team carries them in.", size: 0.5 },
      { place: "munsiyah", note: "15 كرتون مفاتيح كهرباء، 20 لفة سلك 2.5 ملم", size: 0.5 },
      { place: "aziziyah", note: "60 أنبوب PPR 25 ملم، 4 كرتون وصلات", size: 0.5, daysLate: 2 },
      { place: "unknownSite", note: "5 أكياس جبس. العميل يرسل الموقع بالجوال", size: 0.5 },
    ],
  },
  {
    driver: imran,
    truck: "TRK-02",
    departs: "15:00",
    stops: [{ place: "tuwaiq", note: "24 drums of primer", size: 0.5 }],
  },
  {
    driver: trial,
    departs: "09:00",
    stops: [
      { place: "yasmin", note: "6 علب دهان خارجي", size: 0.5 },
      { place: "shifa", note: "50 كيس أسمنت" },
    ],
  },
];

export const tomorrowsTrips: TripPlan[] = [
  {
    driver: salem,
    truck: "TRK-01",
    departs: "07:00",
    gated: true,
    stops: [
      { place: "rimal", note: "2 طن حديد تسليح 14 ملم، 100 كيس أسمنت", size: 2 },
      { place: "narjis", note: "300 بلك أحمر 15 سم" },
    ],
  },
  {
    driver: imran,
    truck: "TRK-02",
    departs: "08:00",
    stops: [
      { place: "malqa", note: "36 كرتون بلاط أرضيات 80×80" },
      { place: "hittin", note: "12 buckets of tile grout, grey", size: 0.5 },
    ],
  },
  {
    driver: trial,
    departs: "10:00",
    stops: [{ place: "munsiyah", note: "10 أكياس أسمنت أبيض", size: 0.5 }],
  },
];
