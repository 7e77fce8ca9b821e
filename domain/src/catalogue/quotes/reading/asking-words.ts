import { LEADING_FILLER, REQUEST_OPENERS } from "../names/vocabulary.ts";

/** Words of asking and politeness that never begin an item. */
export const ASKING_WORDS: ReadonlySet<string> = new Set([
  ...LEADING_FILLER,
  ...["احتاج", "نحتاج", "عايز", "عايزين", "عاوز", "عاوزين", "عطني", "اعطني", "هات", "عندكم"],
  ...["pls", "plz", "kindly", "i need", "need", "want", "send", "sir", "bhai"],
]);

const words = (...lists: string[]): readonly string[] => lists.flatMap((list) => list.split(" "));

/** What a customer wants: a number behind it is a quantity. */
export const WANTING = words(
  "need needs needed want wants wanted wanna require requires required requirement",
  "ابغي ابغا ابي ابا ابغ نبغي نبغا نبي نبا اريد نريد ودي ودنا بدي بدنا عايز عايزه عايزين عاوز عاوزه عاوزين",
  "محتاج محتاجه محتاجين احتاج نحتاج مطلوب بغيت بغينا اشتي نشتي نود اود يلزمني يلزمنا لازمني لازمنا اطلب نطلب اشتري نشتري شراء",
);

/** What a customer asks to be given. */
export const GIVING = words(
  "عطني عطنا اعطني اعطنا اعطيني اعطينا عطيني عطينا عطوني عطونا اعطوني اعطونا تعطيني تعطينا تعطوني تعطونا",
  "هات هاتلي هاتوا جيبلي جيبوا وفر وفروا دبر ارسل ارسلي ارسلو ارسلوا ارسلولي ترسل ترسلي ترسلوا ابعت ابعتلي ابعث",
  "دزلي طرش طرشلي جهز جهزوا جهزلي جهزولي تجهز تجهزوا تجهزون",
);

/** «بكم» and the like, behind which an item follows. */
export const HOW_MUCH = words(
  "بكم بكام بقديش بقديه قديش قديه اديش اديه قداش بيش شكد شقد",
  "سعر اسعار بسعر باسعار تسعيره تسعير بتسعيره لتسعير تكلفه كلفه يكلف تكلف يطلع تطلع قيمه",
);

/** «عندكم» and the like, in front of an item or behind it. */
export const AVAILABLE = words(
  "عندكم عندك عندكو عندكوا عندكن لديكم لديك معكم متوفر متوفره متوفرين بتوفر يتوفر تتوفر متاح متاحه موجود موجوده موجودين يوجد",
  "توجد فيه تبيعون تبيعو تبيعوا بتبيعوا",
);

/** Greetings and forms of address. */
export const ADDRESSING = words(
  "hello hey dear sir sirs madam maam friend brother bro boss good morning afternoon evening salam salaam assalamu",
  "alaikum alaykum",
);

/** Any other word of asking, greeting and politeness. By themselves these decide nothing, so more of them do no harm. */
const TALK = words(
  "bhai please pls plz kindly send hi my hlo helo mam team all there bhaiya bhaijan day slm aoa as o alikum",
  "assalam assalamualaikum asalam asalamualaikum wa rahmatullah greetings regards kind plse plss pleas thanks",
  "thank thankyou thx tnx excuse i we you u ya me us US IS im am id wed ill our it its this these can could would",
  "will may might shall if give share tell let know provide supply offer arrange advise inform confirm submit",
  "mention the your ur yr a an any some and also just only now again to in best better last final lowest low",
  "cheapest cheap current latest net discounted wholesale retail bulk special reasonable unit total exact",
  "approximate urgent urgently immediate immediately asap today tomorrow price prices pricing prize rate rates",
  "cost costs quote quotes quotation quotations qoute qoutation rfq offers estimate charge charges availability",
  "available avail stock ready order buy purchase buying purchasing place inquiry enquiry inquire enquire asking",
  "ask what whats wht how hw much is are do does be looking searching interested like chahiye chaiye chahie",
  "chaheye batao bata bataye dedo dena ka ki ke kya kitna kitne kitni hai he hain milega mil jayega jaega advance",
  "possible deliver about still delivery site list pirce quatation avilable availble avaliable",
  "لو سمحت ممكن السلام سلام عليكم عليك وعليكم ورحمه ورحمت الله وبركاته مرحبا مرحبتين مراحب اهلا اهلين وسهلا هلا",
  "هلو هاي والله حياك حياكم صباح مساء صباحك مساك مسا الخير خير النور الورد الفل يسعد يسعدك يسعدكم يعطيك يعطيكم",
  "يعطيكو العافيه عافيه يعافيك يعافيكم يحفظك يحفظكم يخليك يخليكم يرضي يبارك فيك فيكم كيف حالك حالكم الحال كيفك",
  "كيفكم اخبارك اخباركم شخبارك شخباركم شلونك شلونكم ازيك ازيكم ازيكو عامل ايه عساك عساكم بخير تحيه طيبه وبعد يا",
  "اخي اخوي اخ اختي خوي اخوان اخواني شباب استاذ استاذي عزيزي حبيبي غالي الغالي طيب الطيب باشا ريس معلم هندسه",
  "مهندس بشمهندس باشمهندس حج حاج عم عمي شيخ صديق صديقي ياغالي ياخي ياخوي يااخي يااخوي سمحتي سمحتو سمحتوا سمحتم من",
  "فضلك فضلكم بالله تكفي تكفون تكرما فضلا اذا امكن تكرمت تكرمتوا تكرمتم بعد اذنك اذنكم رجاء الرجاء نرجو ارجو نامل",
  "امل منكم منك التكرم حاب حابه حابب حابين ارغب نرغب طلب اخذ ناخذ اعرف نعرف اسال اسالك نسال استفسر استفسار",
  "الاستفسار عن زودني زودنا زودوني زودونا تزويدي تزويدنا تزودنا تزودوني تزودونا وافونا موافاتنا افيدنا افيدني",
  "افيدونا افيدوني افدني افدنا افادتنا قولي قولنا تقولي علمني خبرني احسب احسبلي لي لنا هل وش ايش اش شو شنو شنهو",
  "كم شلون هو هي السعر الاسعار سعره سعرها سعرهم سعركم اسعاركم عرض بعرض عروض التكلفه الحساب اخر افضل احسن ارخص اقل",
  "انسب حد الجمله بالجمله جمله هذا هذي هذه ضروري مستعجل عاجل اليوم الان الحين حاليا شكرا وشكرا مشكور مشكورين تسلم",
  "تسلمون جزاك جزاكم يجزاك يجزيك خيرا الف يرجي بارسال شكثر خلص خبير حضرتك بتريد القطعه الواحد الواحده توصيل",
  "التوصيل للموقع لكم جزيل الشكر مع في لك بسرعه وكم ليت ريت ياليت ياريت الو وغلا ارسال الحبه",
);

export const ASKING_TALK: ReadonlySet<string> = new Set([
  ...WANTING,
  ...GIVING,
  ...HOW_MUCH,
  ...AVAILABLE,
  ...ADDRESSING,
  ...TALK,
]);

/** Such words in front have always been left out of an item, and any number behind them is a quantity. */
export const OPENERS: ReadonlySet<string> = new Set([...ASKING_WORDS, ...REQUEST_OPENERS, "عرض"]);
