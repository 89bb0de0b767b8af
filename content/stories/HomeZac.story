== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Zac: [e=smile]Twenty-eight. Twenty-nine. Hello! Now I have to start again. @ZacG
== LongTimeNoSee
Zac: [e=smile]You missed number seventy-one. Grandmother says it's the best so far. @ZacL
== Settled
Zac: [e=neutral]You can see four from this window. They're all her. @ZacS
== Tap1
Zac: [e=smug]That one's called Josephine. So is that one. @Zac1
== Tap2
Zac: [e=neutral]She can't see far any more. So I look for near ones. @Zac2
== Tap3
Zac: [e=worried]A cloud. I'll count that as pending. @Zac3
== TapFriend
Zac: [e=shy]I asked her. You may have one. Not the fourth. @ZacF
== Wait1
Zac: [e=closed]Nine hundred seconds to moonrise. Eight hundred and ninety-nine. @ZacW
== Late
Zac: [e=smile]Sixty-eight, sixty-nine... You're in the way. No, stay. Seventy. @ZacN
== Winter
Zac: [e=laugh]Winter stars are sharper. Grandmother says so. She was right. @ZacI
== Birthday
Zac: [e=smile]Tonight there's one more. I counted it as yours. @ZacB
== Inbox
Zac: [e=laugh]You've got letters! I counted them. Then you. One. @ZacM
