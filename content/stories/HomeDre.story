== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Dre: [e=neutral]Halt. Oh, it's you. Halt anyway. Sandwich? @DreG
== LongTimeNoSee
Dre: [e=neutral]Missing for days. I wrote “suspicious”. I also aired your bed. @DreL
== Settled
Dre: [e=neutral]One door, two windows. Defensible. Cosy. I mean defensible. @DreS
== Tap1
Dre: [e=worried]Rafael says fourteenth of June. No comment. It's not June. @Dre1
== Tap2
Dre: [e=neutral]Report: nothing. Nothing at all. Best report this year. @Dre2
== Tap3
Dre: [e=smug]I won it back, yes. It's glass. So was his. @Dre3
== TapFriend
Dre: [e=shy]You are still under suspicion. It means I check on you. Twice a night. @DreF
== Wait1
Dre: [e=closed]I am not resting. I am guarding this chair. @DreW
== Late
Dre: [e=neutral]Nothing to report. I've written it down four times. @DreN
== Winter
Dre: [e=smug]Footprints in the snow. Yours. Case closed. Soup? @DreI
== Birthday
Dre: [e=smile]I know the date. It's in your file. With a candle. @DreB
== Inbox
Dre: [e=neutral]Letters for you. Unopened. I checked twice. Sandwich? @DreM
