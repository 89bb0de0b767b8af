== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ulr: [e=neutral]Evening. There's a dry place on the bench. @UlrG
== LongTimeNoSee
Ulr: [e=neutral]Thought of you. Raked the path, in case. @UlrL
== Settled
Ulr: [e=neutral]Quiet here. I don't mind quiet. We've met. @UlrS
== Tap1
Ulr: [e=smug]A man goes into a bakery. No. You know this one. @Ulr1
== Tap2
Ulr: [e=neutral]That spade is older than me. It has had three handles and two heads. @Ulr2
== Tap3
Ulr: [e=neutral]Sit as long as you like. Nobody here is in a hurry. @Ulr3
== TapFriend
Ulr: [e=smile]Three hundred jokes. You laughed at the first one. That was kind. @UlrF
== Wait1
Ulr: [e=closed]Don't talk if you don't want to. I've got all night. @UlrW
== Late
Ulr: [e=neutral]Quiet up there. They like company. So do you, I think. @UlrN
== Winter
Ulr: [e=neutral]Swept the snow off them. All but one. He liked it. @UlrI
== Birthday
Ulr: [e=smile]I've a joke for you. A birthday one. It starts... no. Later. @UlrB
== Inbox
Ulr: [e=smile]Letters for you. Read them on the bench. I wiped it. @UlrM
