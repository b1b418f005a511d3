"""Random sequences of what a user does to projectors.

A step is [GESTURE, ARGUMENT...], as remote.cpp takes it.
"""
import random
import re

# Fields with the range of their ordinary values.
OPTICS_FIELDS = {'Throw Ratio': (0.5, 4.0), 'Horizontal Shift': (-40, 40),
                 'Vertical Shift': (-90, 90), 'Bank': (-90, 90)}
STACK_FIELDS = {'Machines Piled Up': (1, 3), 'Machines Side by Side': (1, 3),
                'Horizontal Gap': (0, 50)}
CUSTOM_FIELDS = {'Width': (20, 90), 'Depth': (30, 130), 'Resolution H': (800, 4000),
                 'Brightness': (2000, 30000), 'Protrusion': (2, 30),
                 'Offset Y from Center': (-10, 10), 'Max Shift Up': (0.0, 1.0),
                 'Throw Ratio max': (1.2, 3.0), 'Optical Centre Y': (-0.5, 0.5)}
SWITCHES = ['Stack Machines', 'Lock Lens', 'Free from Target', 'Quad Pixel Drive']
# What a gesture adds beside projectors; the null objects hold most of the plan.
THINGS = {'put_in_room': ['Room', 'Room', 'Room', 'Wall', 'Lamp'],
          'put_on_truss': ['Truss', 'Truss', 'Truss']}

# How often a gesture is drawn, compared with the others; what it is in words; its arguments.
GESTURES = {
    'type_value': (20, '{0}: type {2} in the tab {1}', lambda s: [s.some(), *s.figure()]),
    'enter': (18, '{0}: enter {2} as {1}', lambda s: [s.some(), *s.value(s.fields())]),
    'tick': (12, '{0}: click the switch {1}', lambda s: [s.some(), s.dice.choice(SWITCHES)]),
    'drag': (9, '{0}: look from the side, drag the {1} handle by {3} pixels and {2}',
             lambda s: [s.one(), s.handle(), s.end(), s.whole(90, 60)]),
    'click_handle': (5, '{0}: look from the side, click the {1} handle',
                     lambda s: [s.one(), s.handle()]),
    'drag_in_manager': (4, '{0}: drag by {3} pixels in the manager\'s column {1} and {2}',
                        lambda s: [s.one(), s.dice.choice(['TG', 'SZ', 'BK']), s.end(),
                                   *s.whole(40)]),
    'choose_lens': (5, '{0}: choose entry {1} of the lens menu',
                    lambda s: [s.some(), s.dice.randint(1, 6)]),
    'configure_model': (4, '{0}: apply the model "{1}" in the configuration panel',
                        lambda s: [s.some(), s.model()['name']]),
    'configure': (3, '{0}: apply entry {2} of the menu {1} in the configuration panel',
                  lambda s: [s.some(), s.dice.choice(['Frame', 'Accessory']),
                             s.dice.randint(1, 4)]),
    'configure_custom': (3, '{0}: apply the type Custom with {2} as {1} in the configuration panel',
                         lambda s: [s.some(), *s.value(CUSTOM_FIELDS)]),
    'put_in_room': (3, '{0}: put it below the null object Room, with a wall and a lamp',
                    lambda s: [s.one()]),
    'put_on_truss': (3, '{0}: put it below the null object Truss, without selecting it',
                     lambda s: [s.dice.choice([s.one(), 'Wall', 'Room'])]),
    'select': (8, 'Select {0}', lambda s: [s.dice.choice([[], s.one(), s.thing()])]),
    'move': (5, '{0}: type the position {1} in the host',
             lambda s: [s.thing(), s.whole(300, 100, 300)]),
    'move_across': (2, '{0}: move the null object above it to the other side of the target',
                    lambda s: [s.one()]),
    'turn': (5, '{0}: type the rotation {1} in the host',
             lambda s: [s.thing(), s.whole(90, 20, 0)]),
    'scale': (3, '{0}: scale it by {1} in the host',
              lambda s: ['Room', s.dice.choice([[-1, 1, 1], [0.5] * 3, [2] * 3])]),
    'hide_in_renders': (1, '{0}: hide it in renders', lambda s: [s.thing()]),
    'rename': (1, '{0}: name it "{1}" in the host', lambda s: [s.one(), 'Balcony']),
    'copy': (3, '{0}: copy and paste', lambda s: [s.dice.choice([s.some(), s.thing()])]),
    'delete': (1, '{0}: delete', lambda s: [[s.one()]]),
    'add': (2, 'Add a "{0}" from the search', lambda s: [s.model()['name']]),
    'create': (1, 'Create a projector from the host\'s menu', lambda s: []),
    'undo': (12, 'Undo', lambda s: []),
    'reopen': (3, 'Save the plan, close it and open it again', lambda s: []),
    'render_views': (0, 'Render the views of the report', None),
    'read_report': (0, 'Read the report', None),
}

# What follows the first projector, before the other steps are drawn.
STARTS = [
    lambda s: [],
    lambda s: [],
    lambda s: [['tick', [1], 'Stack Machines'],
               ['enter', [1], 'Machines Side by Side', s.dice.randint(1, 3)]],
    lambda s: [['tick', [1], 'Free from Target'], ['turn', 1, s.whole(90, 20, 0)]],
    lambda s: [['put_in_room', 1], s.placing('Room')],
    # A typed distance brings the origin to the lens. So the target stays where it is, on the wall or
    # the floor, when the truss moves.
    lambda s: [['type_value', [1], 'L', s.dice.randint(6, 9)],
               ['move', 1, [0, s.dice.randint(100, 900), s.dice.randint(0, 600)]],
               ['put_on_truss', 1], s.dice.choice([['move_across', 1], s.placing('Truss')])],
    # Equal copies, of which one moves with its target, get a common figure.
    lambda s: [['type_value', [1], *s.figure()], ['copy', [1]],
               ['drag', 1, 'middle', 'release', s.whole(90, 60)],
               ['type_value', [1, 2], *s.figure()]],
]


def words(step):
    gesture, *arguments = step
    if arguments and not isinstance(arguments[0], str):  # projectors
        numbers = arguments[0] if isinstance(arguments[0], list) else arguments[:1]
        arguments[0] = 'No. ' + ' and '.join(map(str, numbers)) if numbers else 'nothing'
    return GESTURES[gesture][1].format(*arguments)


def gist(step):
    """The step in words, without its values. It tells only one projector from several."""
    return re.sub(r'"[^"]*"|\[.*?\]|-?\d[.\d]*( and \d+(?= and))*', '...', words(step))


class Sequence:
    """Ordinary steps. They depend on the seed alone, so that both versions get the same."""

    def __init__(self, seed, models):
        self.dice = random.Random(seed)
        self.models = models
        self.first_model = self.model()
        self.steps = [['add', self.first_model['name']] if self.dice.random() < 0.9 else ['create']]
        self.steps += self.dice.choice(STARTS)(self)
        if self.dice.random() < 0.2:
            self.steps.append(['render_views'])
        for _ in range(self.dice.randint(2, 7)):
            again = len(self.steps) > 1 and self.dice.random() < 0.2
            self.steps.append(self.dice.choice(self.steps[1:]) if again else self.draw())
        self.steps.append(['read_report'])

    def draw(self):
        weights = [often for often, _, _ in GESTURES.values()]
        gesture = self.dice.choices(list(GESTURES), weights)[0]
        return [gesture, *GESTURES[gesture][2](self)]

    def projectors(self):
        added = sum(step[0] in ('add', 'create', 'copy') for step in self.steps)
        return list(range(1, added + 1))

    def one(self):
        return self.dice.choice(self.projectors())

    def some(self):
        return [self.one()] if self.dice.random() < 0.8 else self.projectors()

    def thing(self):
        things = [thing for gesture, those in THINGS.items() for thing in those
                  if any(step[0] == gesture for step in self.steps)]
        return self.dice.choice(things) if things and self.dice.random() < 0.8 else self.one()

    def placing(self, thing):
        gesture = self.dice.choice(['move', 'turn', 'scale'])
        _, *place = GESTURES[gesture][2](self)
        return [gesture, thing, *place]

    def handle(self):
        return self.dice.choice(['lens', 'middle', 'target', 'edge'])

    def end(self):
        return self.dice.choice(['release', 'release', 'release', 'press Escape'])

    def whole(self, *most):
        return [self.dice.randint(-limit, limit) for limit in most]

    def model(self):
        return self.dice.choice(self.models)

    def fields(self):
        stacked = ['tick', [1], 'Stack Machines'] in self.steps
        return STACK_FIELDS if stacked and self.dice.random() < 0.6 else OPTICS_FIELDS

    def value(self, fields):
        field, (least, most) = self.dice.choice(list(fields.items()))
        if isinstance(least, int):
            return field, self.dice.randint(least, most)
        return field, round(self.dice.uniform(least, most), 2)

    def figure(self):
        """A tab and a value for it, most often one that a lens of the first model gives."""
        throw = self.dice.uniform(2, 10)
        width = 5 / self.dice.uniform(*self.dice.choice(self.first_model['ratios']))
        width *= self.dice.choice([1, 1, 1, 1, 0.4, 2.5])
        columns, rows = self.first_model['pixels']
        lux = self.first_model['lumens'] / (width * width * rows / columns)
        return self.dice.choice([('SW', round(width, 2)), ('L', round(throw, 2)),
                                 ('Pixel', round(width * 1000 / columns, 2)), ('Lux', round(lux))])
