== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Wes: [e=smile]There you are. Four hundred and twelve. Kettle's on. @WesG
== LongTimeNoSee
Wes: [e=smile]I lit yours every night. It's no trouble. It's on the way. @WesL
== Settled
Wes: [e=neutral]Nice wick. I mean the lamp. The room's nice, too. @WesS
== Tap1
Wes: [e=neutral]Ninety-three... ninety-four... Oh, hello. Ninety-four. @Wes1
== Tap2
Wes: [e=worried]Eclipse put out the east stairs again. She sat on them afterwards. @Wes2
== Tap3
Wes: [e=smile]Can't sleep? Nobody here can. There's a second cup. @Wes3
== TapFriend
Wes: [e=shy]I go past your door last, FirstName. So I know, and then I can sleep. @WesF
== Wait1
Wes: [e=closed]I'm awake anyway. @WesW
== Late
Wes: [e=closed]Four hundred and eleven in bed. And you. Take your time. @WesN
== Winter
Wes: [e=smile]I light them earlier now. The dark comes in to get warm. @WesI
== Birthday
Wes: [e=smile]I lit yours first tonight. Don't tell the others. @WesB
== Inbox
Wes: [e=smile]There are letters for you. I left the lamp on beside them. @WesM
