== Start
> BGM Home FADE=2 FADEOUT=1
> BACKGROUND harbour in 1
> UILAYER AfterYou
> ACTOR Per POS=Center EXPRESSION=smug
Per: The rules of the regatta. One: the last boat home wins. @ra01
Per: Two: nobody may stop, land or turn back. Three: we do not discuss the water. @ra02
Six boats lie at the steps. The start was at eight. It is half past nine. @ra03
> CLEAR Per 0.3
> ACTOR Gar POS=Left EXPRESSION=neutral
Gar: After you. @ra04
> ACTOR Col POS=Right EXPRESSION=smile
Col: No, no. After you. I have drawn you in front. @ra05
The map shows six boats on the open lake. It is a hopeful map. @ra06
Gar: [e=closed]Rope's wet. @ra07
Col: [e=think]It is a rope on a lake. @ra08
Gar: Can't start with a wet rope. @ra09
* Push off first @ra10
    You push off. Behind you, five crews applaud. Nobody moves. @ra11
    Gar: [e=smile]Brave. You'll lose. @ra12
* Wait for the duck @ra13
    A duck swims past the steps. Everybody looks relieved. @ra14
    Col: [e=surprised]Then the duck has started. It was not even entered. @ra15
> CLEAR all 0.3
> ACTOR Per POS=Center EXPRESSION=neutral
Per: The regatta has begun. I have noted the time. It will not happen again. @ra16
> CLEAR Per 0.3
> ACTOR Gar POS=Center EXPRESSION=neutral
At midnight, the harbour is still within reach. Garret looks at it and ties a knot. @ra17
Gar: [e=smile]Good start. @ra18
