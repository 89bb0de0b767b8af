== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND greenhouse in 1
> UILAYER Greenhouse
> ACTOR Arn POS=Right EXPRESSION=shy
Arn: Quietly, please. There are forty birds here. Thirty-nine are asleep. @wf01
> SFX Step
> ACTOR Wil POS=left-8 EXPRESSION=laugh
> MOVE Wil Left 0.5 OutSine
Wil: And number forty? @wf02
Arn: [e=worried]Is pretending. @wf03
> BGM Home STOP FADE=1
> CLEAR all 0.4
> CAMERA Zoom=190% TARGET_OFFSET=-2,-3
> CAMERA Zoom=190% TARGET_OFFSET=2,-3 TIME=4 WAIT=false
Forty birds sit in a row with their eyes shut. One has a letter under its wing. @wf04
> CAMERA Zoom=100% TARGET_OFFSET=0,0 TIME=0.5
> ACTOR Arn POS=Right
> ACTOR Wil POS=Left
Wil: [e=surprised]Wednesday! That is post! I am the post! @wf05
> WAIT 1
> BGM Home FADE=3
The bird opens one eye, reads the address once more, and closes it. @wf06
Arn: [e=smile]It takes its work seriously. It learned that from the owls. @wf07
* Offer it a stamp @wf08
    > SFX Tap
    The bird takes the stamp, looks at the back, and sticks it on Arnold. @wf09
    Arn: [e=surprised]Then I am going, too. @wf10
* Wait with it @wf11
    > WAIT 1.5
    After an hour the bird is really asleep. So is Wilmot. @wf12
    Arn: [e=smile]That is the best way to visit. @wf13
> ACTOR Arn POS=closeup
Arn: [e=neutral]It isn't lost, you know. It is on its way. It always was. @wf14
> WAIT 1
> ACTOR Arn POS=Right
Wil: [e=smile]Then nobody should hurry it. @wf15
