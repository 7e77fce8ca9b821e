import { type PolicyText, section } from "./policy-section";

export const englishPolicy = (privacyMailbox: string): PolicyText => ({
  title: "Tarvo workplace terms and privacy notice · Draft for review",
  summary: "What Tarvo records while you work, what your rights are, and two choices that are yours alone.",
  sections: [
    section(
      "terms",
      "Who is behind Tarvo and who may use it",
      "Tarvo belongs to Velmora Business Software Company (Velmora), commercial registration 1010990417. You use it at work for Selvan Building Materials Trading Company (Selvan), commercial registration 1010990325, with its head office at 2214 Yaqut Street, Riyadh. Your role decides what you see: drivers their deliveries, sales representatives their visits, everyone their own tasks. Your manager can tell you why you have a role or lack one.",
      "By accepting you agree to follow sections 1 to 5 while you use Tarvo. The other sections inform you; you need not agree to them. If you decline, you are signed out and nothing else happens by itself: speak to your manager about how to do your work without the app. The two choices at the end are no part of these terms. Both may stay off, and nobody may hold that against you.",
    ),
    section(
      "terms",
      "What you may do with the software and its records",
      "While you work for Selvan you may use Tarvo on a phone or computer that Selvan gave you or approved, for Selvan's business only. You may not copy the software, pass it on, take it apart or let somebody else work under your name. This permission ends when your access ends. It costs you nothing and gives you no share in the software.",
      "Customer lists, prices, orders, delivery proofs and visit notes belong to Selvan, also those that you wrote. Your own personal data does not become Selvan's property: your rights in section 14 stay with you. Accepting these terms speaks for you alone. You cannot agree to anything in the name of a customer, a receiver or a colleague, and Tarvo never takes your acceptance for theirs.",
    ),
    section(
      "terms",
      "Your account, your phone and careful entries",
      "Your account is for you alone. Keep your password to yourself, lock your phone, and sign out before you hand the phone to somebody else. If a phone is lost or stolen, or if you think that somebody knows your password, tell your manager at once, at night as well: your access can be closed from the office. You will not be blamed for a report that turns out to be a false alarm.",
      "Open only the records that your assigned work needs, and do not share them outside it. Before you save, check that the customer, the amounts and the time are right. If you find a mistake later, say so and have it corrected instead of covering it with another entry. Never record a delivery, a visit or a signature that did not take place, even if somebody asks you to.",
    ),
    section(
      "terms",
      "Work mail and what a sent message proves",
      "If your role has a work mailbox, it is there for Selvan's business. Write as you would on the firm's letter paper, and keep private messages out of it. A colleague who stands in for you, or a manager with a stated reason, may need to read work mail while you are away or after you have left. Such access is limited to what the reason requires, and it is logged.",
      "When Tarvo shows a message as sent, the mail service has taken it. That does not prove that it arrived, that anybody read it, or that the other side agreed. If something depends on an answer, such as a price, a delivery date or a cancelled order, wait for that answer or call. In the same way, a step saved on your phone has reached the office only once the app says that it was sent.",
    ),
    section(
      "terms",
      "Decisions, changes and the law that applies",
      "Tarvo suggests, warns and counts; people decide. No warning, pay deduction or dismissal may rest on a figure from Tarvo alone: a manager must look at the matter, hear you and answer for the decision. Your access may be changed when your duties change and closed when you leave. If it is closed because of a suspicion, you will be told the reason and whom you can turn to.",
      "The laws of the Kingdom of Saudi Arabia apply to these terms. Nothing in them takes away a right that labour law or data protection law gives you. Small corrections of wording may be made at any time. A change that matters to you comes as a new version with a new number, and Tarvo asks you to read and accept that version before you go on.",
    ),
    section(
      "privacy",
      "Who answers for your data",
      "Selvan decides why and how your work data is used. Under the Saudi Personal Data Protection Law it is the controller, the one who must answer to you. Velmora runs the software on Selvan's instructions as its processor and may not use this data for purposes of its own. There is one exception: if you allow the measurement described in section 11, Velmora is the controller of that measurement.",
      "Both companies have appointed Sami Alharthi as their data protection officer. He checks how Tarvo handles personal data, advises on new functions before they are switched on, and deals with your requests. You may turn to him without asking your manager first, and he does not tell your manager that you did unless your request cannot be answered without it.",
      `For any privacy request write to ${privacyMailbox}. You can do so before you sign in for the first time, while you work here, and after your account has been closed. Say who you are and what it is about; you need not give a reason. If we have to make sure that it is really you, we ask for no more than that takes. Please do not send a copy of your identity card unless we ask for it.`,
    ),
    section(
      "privacy",
      "Account, business and report data",
      "For your account Tarvo keeps your name in Arabic and English, your work e-mail address, employee number, branch and role, and when you signed in. It also keeps which version of these terms you accepted, in which language and when, and the state of your two choices. Selvan needs this to let the right people in, to keep others out and to show later who was allowed to do what.",
      "Whatever you enter or change carries your name and the time: quotations, orders, deliveries, payments, stock counts, tasks and your replies to them. Selvan needs this to fulfil its contracts, to keep its books as the law requires and to clear up questions from customers. Your colleagues see those parts that their own work needs; a task and its messages are seen by you and the managers in charge.",
      "From these records Selvan makes reports on sales, deliveries, visits and open tasks. Some of them show results for each person, and managers use them when they talk with you about your work. You may ask to see the figures about you and have mistakes corrected. These reports come from business records, not from the two optional choices, and those choices never feed into them.",
    ),
    section(
      "privacy",
      "Mail, visits, deliveries and your phone",
      "If you have a work mailbox in Tarvo, the platform stores the messages, their attachments, the addresses and the times, so that you can find them again and link them to a customer or an order. Messages are scanned for harmful files and spam. Nobody reads them to form a picture of you. The cases in which another person may open your mailbox are named in section 4.",
      "When a sales representative starts a visit, Tarvo takes the position once, with its accuracy, or notes why there is none; with the visit it keeps the times, the outcome and your notes. A delivery is proved by time, position, photos and the receiver's name and signature. Drivers on duty also share their truck's position and driving events such as hard braking or a possible crash. The tracking notice in the app explains this in full and is shown before it begins.",
      "Tarvo works without a network, so your phone holds the day's work and everything not yet sent. Signing out removes saved trips, plans and customer details; finished work that still waits stays until it has been sent, and so do replies to tasks that you have not sent. Diagnostic reports hold the phone's model, app and system versions and error codes. Tarvo does not read your private photos, contacts, messages or calls.",
    ),
    section(
      "privacy",
      "Who receives data and where it is stored",
      "Inside Selvan, data goes to those whose work needs it: managers, dispatch, accounts and the HR reviewer. Outside it goes to Velmora as operator, to the firms that host the platform and deliver its mail, to the tax authority with each invoice, and to courts or authorities where the law demands it. Quotation requests may be read by an outside language model; personal details in them are replaced by placeholders first. Nobody sells your data.",
      "The platform's servers stand in data centres in the European Union, so your data leaves the Kingdom. It is encrypted on the way and where it is stored. Selvan has assessed the risks of this transfer and bound the hosting firm by contract to protect the data as Saudi law demands. The data protection officer will tell you which firm that is at present and what was agreed with it.",
    ),
    section(
      "privacy",
      "How long data is kept",
      "Location history is kept for 30 days and diagnostic reports for 7 days. Account data and the record of what you accepted or chose are kept while you work here and for 12 months after your last day. Records that belong to the firm's accounts, such as orders, invoices and the delivery proofs that go with them, are kept for ten years, because commercial law asks for it. Visit notes are kept for as long as the customer is served, and for two years after that.",
      "When its time is over, data is destroyed, in backup copies at the latest 90 days later, or it is changed so that nobody can tell any more whom it was about. Totals such as sales per month remain. If a dispute, an accident or an inquiry needs certain records, they are set aside until it has ended; that is decided case by case and written down, and nobody may use them for anything else meanwhile.",
    ),
    section(
      "privacy",
      "Choice 1: measuring how work screens are used",
      "If you allow it, Velmora counts how often you use certain named work screens and roughly how long an action takes there, linked to your work account. This shows where the app makes people wait or search, so that those screens can be improved. It leaves out what you write, customer data, your position and anything you do outside Tarvo. It is not used to rank employees, and neither your manager nor HR gets to see your figures. Without your permission nothing of this is counted.",
    ),
    section(
      "privacy",
      "Choice 2: sending feedback on the pilot",
      "If you allow it, you can send suggestions and complaints about Tarvo from inside the app. The administrators of the pilot at Selvan and Velmora then see your comment, your name and work account, and the page you were on. They may come back to you with a question. Only what you choose to send is passed on; Tarvo does not add a picture of your screen.",
      'Please leave customers\' names, phone numbers, addresses and prices out of your comment, and write nothing about the health or private life of a colleague. A description such as "the save button on the visit page does not react" is enough. If something of that kind slipped in, withdraw your permission as described below or write to the data protection officer, and the comment will be deleted.',
    ),
    section(
      "privacy",
      "How the two choices work",
      "Both choices start switched off. You may allow one, both or neither, and changing one leaves the other as it was. You can accept the workplace terms with both switched off. Each permission belongs to one version of these terms: when a new version comes, both are off again until you decide anew. You can withdraw either of them at any time with the same buttons with which you gave it.",
      "When you withdraw the first permission, counting stops at once, and the figures linked to your account are deleted within 30 days. When you withdraw the second, you can send no more feedback, and the comments you sent are deleted. What was done with your permission until then remains lawful. Withdrawing has no effect on your access, your tasks, your pay or how you are judged.",
    ),
    section(
      "privacy",
      "Your rights and how to use them",
      "You may ask what data about you is held and why, see it, receive a readable copy, have mistakes corrected and have data destroyed that is no longer needed. You may withdraw a permission at any time. Some records must be kept by law even if you ask for their deletion; you are then told which ones, why and for how long. Using these rights costs nothing and must not bring you any disadvantage.",
      "You get an answer within 30 days. If your request takes unusual effort, this may be extended by up to 30 more days; you are told so, with the reason, before the first 30 days are over. If you are not satisfied with the answer, or get none, you can complain to the Saudi Data and Artificial Intelligence Authority, which supervises data protection in the Kingdom. You need nobody's permission for that.",
    ),
  ],
});
