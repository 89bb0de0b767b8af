== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Mor: [e=neutral]Good evening. You can hear me? Pity. @MorG
== LongTimeNoSee
Mor: [e=smile]You were gone long enough to haunt someone. @MorL
== Settled
Mor: [e=neutral]I tried that wall. It is convinced of itself. @MorS
== Tap1
Mor: [e=worried]A ghost does not sneeze. This is a draught. Excuse me. @Mor1
== Tap2
Mor: [e=closed]In 1688 it was dark from six to five. So it was in 1689. @Mor2
== Tap3
Mor: [e=smug]I have been dead for years. The cold is recent. @Mor3
== TapFriend
Mor: [e=shy]You never asked for proof. I noticed. @MorF
== Wait1
Mor: [e=closed]Do go on. I have eternity, and a lesson at nine. @MorW
== Late
Mor: [e=neutral]My hour. I walked through a wall. Nearly. It was a door. @MorN
== Winter
Mor: [e=worried]My breath shows. That is discouraging. @MorI
== Birthday
Mor: [e=smile]I remember birthdays. From before. It was last June. @MorB
== Inbox
Mor: [e=sad]You have letters. Nobody writes to the dead. I got two. @MorM
