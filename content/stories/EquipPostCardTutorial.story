== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
> NAVIGATE Training
> SORT_CHOOSEN
> SELECT_CHOOSEN
Wes: This is Training. The tower pushes back, so your friends get ready here. Some came on earlier boats. @tp01
> CHECK_POSTCARD_EQUIPPED JumpIfComplete=Worn
Wes: Whoever carries a postcard is stronger. @tp02
Wes: Press here and choose one. Those with a lock want a friend of another element. #press @tp03
> CONTINUE_BY_BUTTON PostCard
> VISIBLE false
> INTERACTABLE false
> WAIT_FOR_VIEWTYPE GenericPostCardSelectView ContinueOnTimeout=3
> WAIT_FOR_VIEWTYPE TrainingView
> WAIT 2       // for the message of new strength
> INTERACTABLE true
> VISIBLE true
> CHECK_POSTCARD_EQUIPPED JumpIfComplete=Worn
Wes: Later, then. The drawer keeps them dry. @tp05
> SAVE EquipPostCardDone
-> End
== Worn
Wes: That suits the pocket. It helps in a fight, too. @tp04
> SAVE EquipPostCardDone
== End
