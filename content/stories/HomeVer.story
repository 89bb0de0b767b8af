== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ver: [e=laugh]Good evening! You look wonderfully alive! @VerG
== LongTimeNoSee
Ver: [e=smile]You're back! I had a wreath half finished. I'll make it a welcome one! @VerL
== Settled
Ver: [e=laugh]Lovely room! You could say goodbye to almost anything in here! @VerS
== Tap1
Ver: [e=smile]Five foot four! Sorry. Force of habit. @Ver1
== Tap2
Ver: [e=laugh]We buried a teapot today. Everybody cried. The lid spoke! @Ver2
== Tap3
Ver: [e=smile]People say it's a sad trade. The biscuits are excellent! @Ver3
== TapFriend
Ver: [e=shy]I've planned yours. It's in ninety years, and there's dancing. @VerF
== Wait1
Ver: [e=smile]Take your time! That's what I tell everyone! @VerW
== Late
Ver: [e=laugh]Up so late! Excellent! We have eternity for sleeping! @VerN
== Winter
Ver: [e=smile]The ground's too hard. Everybody must stay. Doctor's orders. @VerI
== Birthday
Ver: [e=laugh]Another year! I had to move your date again! Wonderful! @VerB
== Inbox
Ver: [e=laugh]Letters for you! Not one with a black border! How nice! @VerM
